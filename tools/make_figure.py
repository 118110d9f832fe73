#!/usr/bin/python3
"""make_figure.py SAMPLE: makes the meshes of the sample's figure, whose bones are those of SAMPLE/templates/Figure.json.

SAMPLE/shapes/Figure.json has for each of the figure's skins a list of limbs: rings from one end to the other, where the figure
stands at rest. A ring is the bone that moves it, or a list of several that do so alike, its middle and its width and depth, in
metres. A last ring without width closes the end. A "mirrored" limb is there on the right side, too. The skin's renderer, which
lists its bones and materials, names the file that the mesh is written to.
"""
import json
import math
import pathlib
import sys

SIDES = 10


def add(a, b):
    return [x + y for x, y in zip(a, b)]


def subtract(a, b):
    return [x - y for x, y in zip(a, b)]


def dot(a, b):
    return sum(x * y for x, y in zip(a, b))


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def normalize(a):
    length = math.hypot(*a)
    return [x / length for x in a] if length > 1e-9 else [0, 0, 0]


def find_bones(stored, place, bones):
    """The places of all objects in a template whose objects are not turned."""
    for child in stored.get("children", []):
        bones[child["name"]] = add(place, child.get("position", [0, 0, 0]))
        find_bones(child, bones[child["name"]], bones)
    return bones


def mirror(rings):
    def other_side(bones):
        return [bone.replace("L_", "R_") for bone in ([bones] if isinstance(bones, str) else bones)]
    return [[other_side(bones), [-middle[0], *middle[1:]], size] for bones, middle, size in rings]


def place_ring(rings, number):
    """It lies across the way from the ring before it to the one behind it."""
    _, middle, (width, depth) = rings[number]
    way = normalize(subtract(rings[min(number + 1, len(rings) - 1)][1], rings[max(number - 1, 0)][1]))
    ahead = normalize(cross([1, 0, 0], way))
    angles = [2 * math.pi * side / SIDES for side in range(SIDES)]
    return [[m + math.cos(angle) * width / 2 * x + math.sin(angle) * depth / 2 * z for m, x, z in zip(middle, [1, 0, 0], ahead)]
            for angle in angles]


def add_limb(mesh, part, rings, bones):
    places = [place_ring(rings, number) for number in range(len(rings))]
    first = len(mesh["vertices"])
    for number, (names, middle, size) in enumerate(rings):
        names = [names] if isinstance(names, str) else names
        before, behind = places[max(number - 1, 0)], places[min(number + 1, len(rings) - 1)]
        for side, place in enumerate(places[number]):
            around = subtract(places[number][(side + 1) % SIDES], places[number][side - 1])
            normal = normalize(cross(around, subtract(behind[side], before[side])))
            outwards = subtract(place, middle) if size[0] else subtract(middle, rings[number - 1 if number else 1][1])
            if normal == [0, 0, 0]:
                normal = normalize(outwards)
            if dot(normal, outwards) < 0:
                normal = [-x for x in normal]
            mesh["vertices"].append([round(x, 4) for x in place])
            mesh["normals"].append([round(x, 3) for x in normal])
            mesh["boneWeights"].append([[bones.index(name) for name in names], [1] * len(names)])
    for number in range(len(rings) - 1):
        for side in range(SIDES):
            a, b = first + number * SIDES + side, first + number * SIDES + (side + 1) % SIDES
            for corners in ([a, b, a + SIDES], [b, b + SIDES, a + SIDES]):
                p, q, r = (mesh["vertices"][corner] for corner in corners)
                front = cross(subtract(q, p), subtract(r, p))
                if math.hypot(*front) > 1e-9:  # Else it is a line, at an end.
                    faces = sum(dot(front, mesh["normals"][corner]) for corner in corners) > 0
                    mesh["parts"][part] += corners if faces else corners[::-1]


def main():
    sample = pathlib.Path(sys.argv[1])
    template = json.loads((sample / "templates/Figure.json").read_text())
    places = find_bones(template, [0, 0, 0], {})
    shapes = json.loads((sample / "shapes/Figure.json").read_text())
    for skin in template["children"]:
        if skin["name"] not in shapes:
            continue
        renderer = skin["components"]["SkinnedMeshRenderer"]
        mesh = {"class": "Mesh", "vertices": [], "normals": [], "boneWeights": [], "bindPoses": [],
                "parts": [[] for _ in renderer["materials"]]}
        for bone in renderer["bones"]:
            mesh["bindPoses"].append([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, *(-round(x, 4) for x in places[bone]), 1])
        for limb in shapes[skin["name"]]:
            part = renderer["materials"].index(limb["material"])
            for rings in [limb["rings"], mirror(limb["rings"])][:2 if limb.get("mirrored") else 1]:
                add_limb(mesh, part, rings, renderer["bones"])
        fields = (f"  {json.dumps(name)}: {json.dumps(value)}" for name, value in mesh.items())
        (sample / renderer["mesh"]).write_text("{\n" + ",\n".join(fields) + "\n}\n")


main()
