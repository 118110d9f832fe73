#!/usr/bin/python3
"""draw_card.py SAMPLE CARD READ: draws the picture of a card that shows a weapon or a person, so that it looks like what the player gets.

CARD is the card's material, such as materials/cards/Mila. The first record in SAMPLE/data/ whose "cardIcon" it is tells what to draw: the
parts that a new weapon has, seen from its right, or the parts that a person's skins consist of, as a portrait. Bosses, such as
materials/bosses/Foreman, have no cards: the skin of that name is drawn, before the wall at which such pictures are taken. ForemanBeaten is
the same man after his fight, without the wall. The picture lies beside the material. The file READ tells the build which files it was made
of.
"""
import io
import json
import math
import pathlib
import sys

import numpy
import PIL.Image

FINER = 3  # It's drawn larger, which smooths the edges.
BEATEN = {"Bandage": "characters/boss/Bandage.json", "Flag": "characters/boss/WhiteFlag.json"}  # What bosses wear after their fights.
NECK = numpy.array([0, 1.5, 0])
LIGHT, SIDE_LIGHT = (-0.45, 0.75, -0.5), (0.9, 0.1, -0.35)  # Whence they come: to the right, up, and away from who looks.


class Content:
    def __init__(self, sample):
        self.sample = sample
        self.read = {}

    def __getitem__(self, path):
        if path not in self.read:
            self.read[path] = json.loads((self.sample / path).read_text())
        return self.read[path]

    def find(self, file, name, value):
        return next((record for record in self[f"data/{file}.JSON"] if record.get(name) == value), None)


def normalize(vectors):
    vectors = numpy.asarray(vectors, float)
    return vectors / numpy.maximum(numpy.linalg.norm(vectors, axis=-1, keepdims=True), 1e-12)


def make_matrix(stored):
    """From the place of an object, as a template has it: turned about z, x and y."""
    x, y, z = numpy.radians(stored.get("rotation", [0, 0, 0]))
    about_x = [[1, 0, 0], [0, math.cos(x), -math.sin(x)], [0, math.sin(x), math.cos(x)]]
    about_y = [[math.cos(y), 0, math.sin(y)], [0, 1, 0], [-math.sin(y), 0, math.cos(y)]]
    about_z = [[math.cos(z), -math.sin(z), 0], [math.sin(z), math.cos(z), 0], [0, 0, 1]]
    matrix = numpy.eye(4)
    matrix[:3, :3] = numpy.array(about_y) @ about_x @ about_z * stored.get("scale", [1, 1, 1])
    matrix[:3, 3] = stored.get("position", [0, 0, 0])
    return matrix


def get_triangles(content, stored, matrix, materials=None):
    """Of an object and those below it: three corners and a colour each. Figures stand as their meshes do."""
    components = stored.get("components", {})
    if not stored.get("active", True) or "RobotsAmmoCounterDisplay" in components:  # Its digits lie on each other.
        return
    renderer = components.get("SkinnedMeshRenderer") or components.get("MeshRenderer")
    if renderer:
        mesh = content[renderer.get("mesh") or components["MeshFilter"]["mesh"]]
        corners = numpy.array(mesh["vertices"]) @ matrix[:3, :3].T + matrix[:3, 3]
        for part, material in zip(mesh["parts"], materials or renderer["materials"]):
            color = numpy.array(content[material].get("_Color", [1, 1, 1])[:3])
            for triangle in numpy.reshape(part, (-1, 3)):
                yield corners[triangle], color
    for child in stored.get("children", []):
        yield from get_triangles(content, child, matrix @ make_matrix(child))


# ---- What cards show

def get_weapon(content, weapon):
    """With the parts of the lowest level, each at its place on the body."""
    body = content[weapon["prefabs"][0]]
    places = {child["name"]: make_matrix(child) for child in body["children"]}
    yield from get_triangles(content, body, numpy.eye(4))
    for name in weapon.get("initialParts", []):
        models = content.find("SniperPrefabSets", "friendlyID", content.find("SniperWeaponPart", "friendlyID", name).get("prefabSet", "none"))
        if models:
            part = content[models["prefab"]]
            yield from get_triangles(content, part, places["locator_MOD_" + part["name"].split("_")[1]])


def get_person(content, skins, worn=()):
    """Whoever wears something more hangs his head."""
    looks, folders = {}, {}
    for skin in content["data/CharacterSkins.JSON"]:
        parts = [part.split(":", 1) for part in skin["bodyPartAssetMapNew"]]
        folders.update(value.split(":") for part, value in parts if part == "Token")
        if skin["friendlyID"] in skins:
            looks.update(parts)
    looks.update(worn)
    bowed = make_matrix({"rotation": [12, 0, 9]}) if worn else numpy.eye(4)
    bowed[:3, 3] = NECK - bowed[:3, :3] @ NECK
    for part, path in looks.items():
        for token, folder in folders.items():
            path = path.replace(token, folder)
        if path.endswith(".json") and "|" not in part:
            model = content[path]
            materials = list(model["components"]["SkinnedMeshRenderer"]["materials"])
            materials = [looks.get(f"{part}|{i}", material) for i, material in enumerate(materials)]
            yield from get_triangles(content, model, bowed if part in ("Head", "Bandage") else numpy.eye(4), materials)


# ---- Drawing

def draw(triangles, size, turn, tilt, frame=None):
    """Without perspective. A frame is the height of its middle and its own height, in metres; else the picture shows all there is."""
    turn, tilt = math.radians(turn), math.radians(tilt)
    ahead = numpy.array([math.sin(turn) * math.cos(tilt), -math.sin(tilt), math.cos(turn) * math.cos(tilt)])
    right = normalize(numpy.cross([0, 1, 0], ahead))
    axes = numpy.array([right, numpy.cross(ahead, right), ahead])
    corners = numpy.array([triangle for triangle, _ in triangles]) @ axes.T
    colors = numpy.array([color for _, color in triangles])
    normals = normalize(numpy.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0]))
    normals *= numpy.where(normals[:, 2:] > 0, -1, 1)

    width, height = (side * FINER for side in size)
    low, high = corners.min((0, 1)), corners.max((0, 1))
    middle, scale = (low + high) / 2, 0.96 * min(width / (high[0] - low[0]), height / (high[1] - low[1]))
    if frame:
        middle, scale = numpy.array([0, frame[0] * math.cos(tilt), 0]), height / frame[1]
    corners = (corners - middle) * [scale, -scale, 1] + [width / 2, height / 2, 0]

    def shine(light):
        return numpy.maximum(normals @ normalize(light), 0)[:, None]

    shades = colors * (0.56 + 0.14 * normals[:, 1:2] + shine(LIGHT) * [0.76, 0.72, 0.66] + shine(SIDE_LIGHT) * [0.12, 0.17, 0.24])
    picture = numpy.zeros((height, width, 4))
    depths = numpy.full((height, width), numpy.inf)
    for (a, b, c), shade in zip(corners, shades):
        area = (b[0] - a[0]) * (c[1] - a[1]) - (b[1] - a[1]) * (c[0] - a[0])
        left, top = numpy.maximum(numpy.floor(numpy.minimum(numpy.minimum(a, b), c)[:2]), 0).astype(int)
        end, bottom = numpy.minimum(numpy.ceil(numpy.maximum(numpy.maximum(a, b), c)[:2]), [width, height]).astype(int)
        if abs(area) < 1e-9 or left >= end or top >= bottom:
            continue
        x, y = numpy.arange(left, end) + 0.5, numpy.arange(top, bottom)[:, None] + 0.5
        v = ((x - a[0]) * (c[1] - a[1]) - (y - a[1]) * (c[0] - a[0])) / area
        w = ((y - a[1]) * (b[0] - a[0]) - (x - a[0]) * (b[1] - a[1])) / area
        depth = a[2] + v * (b[2] - a[2]) + w * (c[2] - a[2])
        place = numpy.s_[top:bottom, left:end]
        seen = (v >= 0) & (w >= 0) & (v + w <= 1) & (depth < depths[place])
        depths[place][seen] = depth[seen]
        picture[place][seen] = [*numpy.clip(shade, 0, 1), 1]
    picture = picture.reshape(size[1], FINER, size[0], FINER, 4).mean((1, 3))
    picture[..., :3] /= numpy.maximum(picture[..., 3:], 1e-6)
    return PIL.Image.fromarray((picture * 255 + 0.5).astype(numpy.uint8), "RGBA")


def main():
    sample, card = pathlib.Path(sys.argv[1]).resolve(), sys.argv[2]
    content = Content(sample)
    if weapon := content.find("SniperWeapon", "cardIcon", card):
        picture = draw(list(get_weapon(content, weapon)), (400, 200), -90, 8)
        _, top, _, bottom = picture.getbbox()
        picture = picture.crop((0, top, picture.width, bottom))
    elif person := content.find("SquadCards", "cardIcon", card):
        skins = [skin.split(":")[1] for skin in person["skinParts"]]
        skins = [skin for skin in skins if not skin.endswith("FP")]  # Only he himself sees these.
        picture = draw(list(get_person(content, skins)), (300, 366), 180 + 14, 0, (1.57, 0.88))
    elif content.find("CharacterSkins", "friendlyID", skin := (name := card.split("/")[-1]).removesuffix("Beaten").lower()):
        worn = BEATEN if name.endswith("Beaten") else ()
        portrait = draw(list(get_person(content, [skin], worn)), (256, 256), 180 + 14, 0, (1.63, 0.74))
        picture = PIL.Image.new("RGBA", portrait.size)
        if not worn:
            picture.paste("#c9cfd8", (0, 0, 256, 256))
            for y in range(40, 256, 50):
                picture.paste("#aab2bf", (0, y, 256, y + 3))
        picture.alpha_composite(portrait)
    else:
        icons = {record["friendlyID"]: record.get("cardIcon") for record in content["data/SniperWeapon.JSON"]}
        lost = [f" {weapon} has {icon}, which isn't there." for weapon, icon in icons.items() if not (sample / f"{icon}.json").exists()]
        sys.exit(f"{card} has no drawing beside it, and is the card of no weapon and no person.{''.join(lost)}")
    path, png = sample / f"{card}.png", io.BytesIO()
    picture.save(png, "PNG")
    if not path.exists() or path.read_bytes() != png.getvalue():  # Else nothing has to be built anew that depends on it.
        path.write_bytes(png.getvalue())
    read = " ".join(str(sample / name).replace(" ", "\\ ") for name in content.read)
    pathlib.Path(sys.argv[3]).write_text(f"{path}: {read}\n")


main()
