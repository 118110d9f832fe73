#!/usr/bin/env python3
"""pack_sprites.py FOLDER: packs FOLDER/*.svg, one sprite each, into the atlas FOLDER/Interface.json, with its pictures for SD and HD.

A sprite is called like its file. Its size is that on a screen of 1136 x 640. Two attributes of the outermost <svg> say more:
  data-border="3"             what keeps its size when the sprite is stretched, in units of the drawing; or left, right, top and bottom
  data-names="Padlock Locked" further names for it
With overflow="visible" it may draw 2 units beyond its edges, so that these stay sharp however far it's stretched.
"""
import json
import math
import pathlib
import subprocess
import sys
import xml.etree.ElementTree as ElementTree

WIDTH = 1024  # of the atlas in SD
GAP = 4  # between sprites, so that none shines through to its neighbour where they are shown smaller
GRID = 8  # of their places: so a new sprite, which moves others, doesn't change how these look where they are shown smaller
SVG = "http://www.w3.org/2000/svg"
# Around each sprite lies its own colour, too faint to be seen. Where it's shown smaller, its edge would be mixed with black otherwise.
RIM = f"""<filter xmlns="{SVG}" id="pack_sprites.rim" x="0" y="0" width="1" height="1" color-interpolation-filters="sRGB">
  <feMorphology operator="dilate" radius="{GAP // 2}"/>
  <feComponentTransfer result="rim"><feFuncA type="linear" slope="{4 / 255}"/></feComponentTransfer>
  <feMerge><feMergeNode in="rim"/><feMergeNode in="SourceGraphic"/></feMerge>
</filter>"""


def place(drawings):
    """Puts them in rows, the highest first. Returns the height of all."""
    def after(end):
        return -(-(end + GAP) // GRID) * GRID

    x, y, row = GRID, GRID, 0
    for drawing in sorted(drawings, key=lambda drawing: -float(drawing.get("height"))):
        width, height = float(drawing.get("width")), float(drawing.get("height"))
        if x + width + GAP > WIDTH:
            x, y, row = GRID, after(y + row), 0
        drawing.set("x", str(x))
        drawing.set("y", str(y))
        x = after(x + math.ceil(width))
        row = max(row, math.ceil(height))
    return after(y + row)


def describe(names, drawing, total):
    """What the atlas says of a sprite, once for each of its names."""
    x, y, width, height = (float(drawing.get(key)) for key in ("x", "y", "width", "height"))
    border = [float(side) for side in drawing.get("data-border", "0").split()]
    left, right, top, bottom = border * 4 if len(border) == 1 else border
    info = {"borderLeft": left / width, "borderRight": right / width, "borderTop": top / height, "borderBottom": bottom / height}
    info = {side: part for side, part in info.items() if part}
    uvs = {"left": x / WIDTH, "right": (x + width) / WIDTH, "top": y / total, "bottom": (y + height) / total}
    return [({"name": name, **info}, uvs) for name in names]


def main():
    folder = pathlib.Path(sys.argv[1])
    drawings = {}
    for path in sorted(folder.glob("*.svg")):
        try:
            drawings[path.stem] = ElementTree.parse(path).getroot()
        except ElementTree.ParseError as problem:
            sys.exit(f"{path}: {problem}")
    total = place(drawings.values())

    sprites = []
    for name, drawing in drawings.items():
        try:
            sprites += describe([name] + drawing.get("data-names", "").split(), drawing, total)
        except ValueError:
            sys.exit(f"{folder / name}.svg: data-border is one number, or four.")
    names = [info["name"] for info, _ in sprites]
    if twice := {name for name in names if names.count(name) > 1}:
        sys.exit(f"{folder}: Several sprites are called {', '.join(sorted(twice))}.")

    ElementTree.register_namespace("", SVG)
    sheet = ElementTree.Element(f"{{{SVG}}}svg", width=str(WIDTH), height=str(total))
    sheet.append(ElementTree.fromstring(RIM))
    group = ElementTree.SubElement(sheet, f"{{{SVG}}}g", filter="url(#pack_sprites.rim)")
    ElementTree.SubElement(group, f"{{{SVG}}}path", d=f"M0 0h{WIDTH}v{total}", fill="none")  # Lets the filter cover the whole sheet.
    group.extend(drawings.values())
    atlas = {"class": "UIAtlas", "sprites": [info for info, _ in sprites]}
    for level, zoom in ("SD", 1), ("HD", 2):
        subprocess.run(["rsvg-convert", "--zoom", str(zoom), "--output", folder / f"Interface{level}.png"],
                       input=ElementTree.tostring(sheet), check=True)
        atlas[f"lodInfo{level}"] = {"materialResourcePath": f"materials/Sprites{level}.json", "spriteUVs": [uvs for _, uvs in sprites]}
    (folder / "Interface.json").write_text(json.dumps(atlas, indent=1) + "\n")


main()
