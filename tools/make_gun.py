#!/usr/bin/python3
"""make_gun.py SAMPLE: makes the models of the sample's weapons, of which WeaponFactory puts guns together.

Each file in SAMPLE/shapes/weapons/ is a gun, whose grip is at the origin and which aims along z. It has parts by name, and each part:
- "shapes": a material, and rings from one end to the other: the middle, width and height of each, in metres. "round" ones have ten sides,
  others four with cut edges. They lie "along" z, or else y. What "isSkinned" is covered by the skins that players choose.
- "places": points that become the objects "locator_..." of the template. Another part hangs at "MOD_" and its name.
The part "Body" also gets a collider, and the places from which menus look at the whole gun.

A part "Barrel_2" is another barrel. Templates lie in SAMPLE/weapons/, their meshes in SAMPLE/meshes/weapons/.

SAMPLE/shapes/overlays/ has what lies over the screen when the player aims: "rings" with their inner and outer radius, and "lines" from one
point to another with their width. All are in pixels from the middle of a screen that is 640 high, with a colour.
"""
import json
import math
import pathlib
import sys

SIDES = 10
CUT = 0.22  # Of the smaller side, at each edge.


def format_lines(fields):
    return "{\n" + ",\n".join(f"  {json.dumps(name)}: {json.dumps(value)}" for name, value in fields.items()) + "\n}\n"


def add(a, b):
    return [x + y for x, y in zip(a, b)]


def subtract(a, b):
    return [x - y for x, y in zip(a, b)]


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def place_ring(shape, ring):
    """Its corners, anticlockwise for who looks along the shape."""
    *middle, width, height = ring
    if shape.get("round"):
        angles = [2 * math.pi * (side + 0.5) / SIDES for side in range(SIDES)]
        corners = [(math.cos(angle) * width / 2, math.sin(angle) * height / 2) for angle in angles]
    else:
        cut = CUT * min(width, height)
        x, y = width / 2, height / 2
        corners = [(x, y - cut), (x - cut, y), (cut - x, y), (-x, y - cut), (-x, cut - y), (cut - x, -y), (x - cut, -y), (x, cut - y)]
    return [add(middle, [u, 0, -v] if shape.get("along") == "y" else [u, v, 0]) for u, v in corners]


def add_face(mesh, triangles, corners):
    """A flat one, with corners of its own. Skins lie on it as if projected along the axis that it faces most."""
    normal = [0, 0, 0]
    for a, b in zip(corners, corners[1:] + corners[:1]):  # Also right if some corners are one.
        normal = add(normal, cross(a, b))
    length = math.hypot(*normal)
    if length < 1e-9:
        return
    normal = [x / length for x in normal]
    axis = max(range(3), key=lambda i: abs(normal[i]))
    across, up = [(2, 1), (0, 2), (0, 1)][axis]
    first = len(mesh["vertices"])
    for corner in corners:
        mesh["vertices"].append([round(x, 4) for x in corner])
        mesh["normals"].append([round(x, 3) for x in normal])
        mesh["uvs"].append([round(corner[across], 4), round(corner[up], 4)])
    for i in range(1, len(corners) - 1):
        triangles += [first, first + i, first + i + 1]


def add_shape(mesh, triangles, shape):
    rings = [place_ring(shape, ring) for ring in shape["rings"]]
    if shape["rings"][0][1 if shape.get("along") == "y" else 2] > shape["rings"][-1][1 if shape.get("along") == "y" else 2]:
        rings.reverse()
    for low, high in zip(rings, rings[1:]):
        for i in range(len(low)):
            j = (i + 1) % len(low)
            add_face(mesh, triangles, [low[i], low[j], high[j], high[i]])
    add_face(mesh, triangles, rings[0][::-1])
    add_face(mesh, triangles, rings[-1])


def make_mesh(part):
    """With its materials. What is skinned comes first, as skins cover only that."""
    shapes = sorted(part["shapes"], key=lambda shape: not shape.get("isSkinned"))
    materials = list(dict.fromkeys(shape["material"] for shape in shapes))
    mesh = {"class": "Mesh", "vertices": [], "normals": [], "uvs": [], "parts": [[] for _ in materials]}
    for shape in shapes:
        add_shape(mesh, mesh["parts"][materials.index(shape["material"])], shape)
    return mesh, materials


def get_bounds(points):
    return [min(axis) for axis in zip(*points)], [max(axis) for axis in zip(*points)]


def make_views(low, high):
    """From its right side, so that it aims to the right. Cards show it larger, rewards from ahead."""
    middle = [(a + b) / 2 for a, b in zip(low, high)]
    size = max(high[2] - low[2], 2.6 * (high[1] - low[1]))
    views = {"Camera_body": (1.5, -90), "Camera_card": (1.15, -90), "Camera_reward": (1.4, -130)}
    for name, (distance, yaw) in views.items():
        angle = math.radians(yaw)
        ahead = [math.sin(angle), 0, math.cos(angle)]
        position = [round(m - a * distance * size, 3) for m, a in zip(middle, ahead)]
        yield {"name": name, "position": position, "rotation": [0, yaw, 0], "components": {"WeaponViewLocator": {}}}


def make_gun(sample, gun, parts):
    places = parts["Body"]["places"]
    hung = {name: places.get("MOD_" + name.split("_")[0], [0, 0, 0]) for name in parts}
    meshes = {name: make_mesh(part) for name, part in parts.items()}
    for name, part in parts.items():
        mesh, materials = meshes[name]
        path = pathlib.Path("meshes/weapons") / gun / f"{name}.json"
        (sample / path).parent.mkdir(parents=True, exist_ok=True)
        (sample / path).write_text(format_lines(mesh))
        components = {"MetaWeaponPart": {}, "MeshFilter": {"mesh": str(path)}, "MeshRenderer": {"materials": materials}}
        if any(shape.get("isSkinned") for shape in part["shapes"]):
            components["WeaponSkinTarget"] = {}
        children = [{"name": f"locator_{place}", "position": position} for place, position in part.get("places", {}).items()]
        if name == "Body":
            whole = get_bounds([add(corner, hung[other]) for other in parts if "_" not in other for corner in meshes[other][0]["vertices"]])
            components["BoxCollider"] = {"center": [round((a + b) / 2, 3) for a, b in zip(*whole)],
                                         "size": [round(b - a, 3) for a, b in zip(*whole)]}
            children += make_views(*whole)
        template = {"name": f"{gun}_{name}", "layer": "Weapon", "components": components, "children": children}
        path = sample / "weapons" / gun / f"{name}.json"
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(format_template(template))


def format_template(template):
    """Children take a line each."""
    children = ",\n".join("    " + json.dumps(child) for child in template.pop("children"))
    lines = [f"  {json.dumps(name)}: {json.dumps(value)}" for name, value in template.items()]
    if children:
        lines.append(f'  "children": [\n{children}\n  ]')
    return "{\n" + ",\n".join(lines) + "\n}\n"


def make_overlay(shape):
    mesh = {"class": "Mesh", "vertices": [], "colors": [], "parts": [[]]}

    def add_quad(corners, color):
        first = len(mesh["vertices"])
        mesh["vertices"] += [[round(x / 320, 5), round(y / 320, 5), 0] for x, y in corners]
        mesh["colors"] += [color] * 4
        mesh["parts"][0] += [first + i for i in (0, 1, 2, 0, 2, 3)]

    for inner, outer, color in shape.get("rings", []):
        sides = 72
        around = [(math.cos(2 * math.pi * i / sides), math.sin(2 * math.pi * i / sides)) for i in range(sides + 1)]
        for (x, y), (next_x, next_y) in zip(around, around[1:]):
            add_quad([(x * inner, y * inner), (x * outer, y * outer), (next_x * outer, next_y * outer), (next_x * inner, next_y * inner)], color)
    for x, y, end_x, end_y, width, color in shape.get("lines", []):
        length = math.hypot(end_x - x, end_y - y)
        u, v = (end_y - y) / length * width / 2, (x - end_x) / length * width / 2
        add_quad([(x - u, y - v), (x + u, y + v), (end_x + u, end_y + v), (end_x - u, end_y - v)], color)
    return mesh


def main():
    sample = pathlib.Path(sys.argv[1])
    for shape in sorted((sample / "shapes/weapons").iterdir()):
        make_gun(sample, shape.stem, json.loads(shape.read_text()))
    for shape in sorted((sample / "shapes/overlays").iterdir()):
        path = sample / "meshes/weapons/overlays" / shape.name
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(format_lines(make_overlay(json.loads(shape.read_text()))))


main()
