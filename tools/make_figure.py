#!/usr/bin/python3
"""make_figure.py SAMPLE: makes the meshes of the sample's figures.

Those of SAMPLE/templates/Figure.json come from SAMPLE/shapes/Figure.json, which has for each of the figure's skins a list of limbs:
rings from one end to the other, where the figure stands at rest. A ring is the bone that moves it, or a list of several that do so
alike, its middle and its width and depth, in metres. A last ring without width closes the end. A "mirrored" limb is there on the
right side, too. A limb may also be a "box": its bone, its middle from there, its size, and its rotation about x and z in degrees. The
skin's renderer, which lists its bones and materials, names the file that the mesh is written to.

What people have in common, such as a face, is in SAMPLE/shapes/People.json: {"like": "Face", "skin": MATERIAL} takes it in, with that
material wherever it says "skin". A "width" beside it makes all rings so much wider.

Each file in SAMPLE/shapes/characters/ has parts for the rig SAMPLE/characters/Rig.json, written in the same way. Their templates are
made, too, with hit meshes, and lie in a folder of SAMPLE/characters/ that is called like the file; their meshes lie below
SAMPLE/meshes/. Where the material has a texture, that lies on each limb from its first ring (below) to its last one, and from its front
(left) to its back. A limb that is "armour" protects whoever wears it from shots. What sticks out of SAMPLE/characters/Colliders.json is
named, as shots don't find it.
"""
import json
import math
import pathlib
import statistics
import sys

SIDES = 10
FAR_OUT = 0.1  # Of a collider, in metres: less than that, and nobody misses the hit.

# What a shot hits, by the bone: see HitInfo::drcCollisionTag.
TAGS = {"Root": 4, "Spine": 4, "Shoulders": 4, "Neck": 8, "Head": 8, "Arm": 16, "Wrist": 16, "Leg": 32, "Foot": 32, "Toe": 32}
ARMOUR = 64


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


def take_in(limbs, shared):
    """Puts what people have in common in the place of what names it."""
    for limb in limbs:
        if "like" not in limb:
            yield limb
            continue
        width = limb.get("width", 1)
        for each in shared[limb["like"]]:
            taken = {**each, "material": limb.get(each["material"], each["material"])}
            if "rings" in each:
                taken["rings"] = [[bones, middle, [x * width for x in size]] for bones, middle, size in each["rings"]]
            yield taken


def mirror(rings):
    def other_side(bones):
        return [bone.replace("L_", "R_") for bone in ([bones] if isinstance(bones, str) else bones)]
    return [[other_side(bones), [-middle[0], *middle[1:]], size] for bones, middle, size in rings]


def mirror_box(box):
    bone, (x, y, z), size, *angles = box
    return [bone.replace("L_", "R_"), [-x, y, z], size, *([about_x, -about_z] for about_x, about_z in angles)]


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
    deepest = max(depth for _, _, (_, depth) in rings)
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
            if "uvs" in mesh:
                mesh["uvs"].append([round(0.5 - (place[2] - middle[2]) / deepest, 3), round(number / (len(rings) - 1), 3)])
    for number in range(len(rings) - 1):
        for side in range(SIDES):
            a, b = first + number * SIDES + side, first + number * SIDES + (side + 1) % SIDES
            for corners in ([a, b, a + SIDES], [b, b + SIDES, a + SIDES]):
                p, q, r = (mesh["vertices"][corner] for corner in corners)
                front = cross(subtract(q, p), subtract(r, p))
                if math.hypot(*front) > 1e-9:  # Else it is a line, at an end.
                    faces = sum(dot(front, mesh["normals"][corner]) for corner in corners) > 0
                    mesh["parts"][part] += corners if faces else corners[::-1]


def add_box(mesh, part, box, place, bones):
    """Its faces are flat, so that each has corners of its own."""
    bone, middle, size, *angles = box
    about_x, about_z = (math.radians(angle) for angle in (angles[0] if angles else (0, 0)))

    def turn(point):
        x, y, z = point
        y, z = y * math.cos(about_x) - z * math.sin(about_x), y * math.sin(about_x) + z * math.cos(about_x)
        return [x * math.cos(about_z) - y * math.sin(about_z), x * math.sin(about_z) + y * math.cos(about_z), z]

    for axis in range(3):
        for side in (-1, 1):
            first = len(mesh["vertices"])
            normal = [side if i == axis else 0 for i in range(3)]
            for u, v in ((-1, -1), (-1, 1), (1, 1), (1, -1)):
                corner = [0, 0, 0]
                corner[axis], corner[(axis + 1) % 3], corner[(axis + 2) % 3] = side, u, v
                point = turn([x * whole / 2 for x, whole in zip(corner, size)])
                mesh["vertices"].append([round(x, 4) for x in add(add(place, middle), point)])
                mesh["normals"].append([round(x, 3) for x in turn(normal)])
                mesh["boneWeights"].append([[bones.index(bone)], [1]])
            for corners in ([first, first + 1, first + 2], [first, first + 2, first + 3]):
                p, q, r = (mesh["vertices"][corner] for corner in corners)
                faces = dot(cross(subtract(q, p), subtract(r, p)), turn(normal)) > 0
                mesh["parts"][part] += corners if faces else corners[::-1]


def make_mesh(limbs, materials, bones, places, has_texture=False):
    """Also returns for each corner whether it belongs to armour."""
    mesh = {"class": "Mesh", "vertices": [], "normals": [], "boneWeights": [], "bindPoses": [], "parts": [[] for _ in materials]}
    if has_texture:
        mesh["uvs"] = []
    for bone in bones:
        mesh["bindPoses"].append([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, *(-round(x, 4) for x in places[bone]), 1])
    armoured = []
    for limb in limbs:
        part = materials.index(limb["material"])
        sides = 2 if limb.get("mirrored") else 1
        if "box" in limb:
            for box in [limb["box"], mirror_box(limb["box"])][:sides]:
                add_box(mesh, part, box, places[box[0]], bones)
        else:
            for rings in [limb["rings"], mirror(limb["rings"])][:sides]:
                add_limb(mesh, part, rings, bones)
        armoured += [limb.get("armour", False)] * (len(mesh["vertices"]) - len(armoured))
    return mesh, armoured


def format_lines(fields):
    return "{\n" + ",\n".join(f"  {json.dumps(name)}: {json.dumps(value)}" for name, value in fields.items()) + "\n}\n"


def find_bones_of(limb):
    if "box" in limb:
        return [box[0] for box in [limb["box"], mirror_box(limb["box"])][:2 if limb.get("mirrored") else 1]]
    rings = limb["rings"] + (mirror(limb["rings"]) if limb.get("mirrored") else [])
    return [bone for names, _, _ in rings for bone in ([names] if isinstance(names, str) else names)]


def find_tag(bone):
    return next(tag for part, tag in TAGS.items() if part in bone)


def make_tags(mesh, bones, armoured):
    """One for each triangle, by the bone that moves most of its corners, and by whether it protects."""
    owners = [bones[moving[0]] for moving, _ in mesh["boneWeights"]]
    corners = [corner for part in mesh["parts"] for corner in part]
    tags = [find_tag(owners[corner]) for corner in corners]
    return [statistics.mode(tags[first:first + 3]) | (ARMOUR if armoured[corners[first]] else 0) for first in range(0, len(tags), 3)]


def find_colliders(stored, places):
    """A function for each collider that tells how far a point is outside it, in metres. None of them is turned."""
    def box(centre, size):
        return lambda point: math.hypot(*(max(abs(p - c) - s / 2, 0) for p, c, s in zip(point, centre, size)))

    def capsule(centre, radius, height=0):
        half = max(height / 2 - radius, 0)
        return lambda point: max(math.dist(point, [centre[0], min(max(point[1], centre[1] - half), centre[1] + half), centre[2]]) - radius, 0)

    bones = {each["collider"]: each["boneName"] for each in stored["components"]["CharacterColliderSetup"]["colliders"]}
    for child in stored["children"]:
        for kind, fields in child["components"].items():
            centre = add(places[bones[child["name"]]], fields["center"])
            yield box(centre, fields["size"]) if kind == "BoxCollider" else capsule(centre, fields["radius"], fields.get("height", 0))


def tell_what_sticks_out(part, mesh, bones, colliders):
    """Shots look for the colliders first, and miss what is outside them."""
    outside = {}
    for place, (moving, _) in zip(mesh["vertices"], mesh["boneWeights"]):
        bone = bones[moving[0]]
        outside[bone] = max(outside.get(bone, 0), min(distance(place) for distance in colliders))
    for bone, distance in outside.items():
        if distance >= FAR_OUT:
            print(f"{part} sticks {distance * 100:.0f} cm out of characters/Colliders.json at the bone {bone}: no shot hits it there")


def make_parts(sample, shape, places, shared, colliders):
    for name, limbs in json.loads(shape.read_text()).items():
        limbs = list(take_in(limbs, shared))
        materials = list(dict.fromkeys(limb["material"] for limb in limbs))
        bones = list(dict.fromkeys(bone for limb in limbs for bone in find_bones_of(limb)))
        path = pathlib.Path("characters") / shape.stem.lower() / f"{name}.json"
        mesh = pathlib.Path("meshes") / path
        for file in (path, mesh):
            (sample / file).parent.mkdir(parents=True, exist_ok=True)
        has_texture = any("_MainTex" in json.loads((sample / material).read_text()) for material in materials)
        made, armoured = make_mesh(limbs, materials, bones, places, has_texture)
        top = f"{shape.stem} {name}"
        (sample / mesh).write_text(format_lines(made))
        tell_what_sticks_out(top, made, bones, colliders)
        template = {"name": top,
                    "components": {"SkinnedMeshRenderer": {"mesh": str(mesh), "bones": bones, "materials": materials},
                                   "DRCMesh": {"renderComponent": top, "rootTransform": top, "trianglesTags": make_tags(made, bones, armoured)},
                                   "MaterialDissolver": {}},
                    "children": [{"name": bone} for bone in bones]}
        (sample / path).write_text(format_lines(template))


def main():
    sample = pathlib.Path(sys.argv[1])
    template = json.loads((sample / "templates/Figure.json").read_text())
    places = find_bones(template, [0, 0, 0], {})
    shapes = json.loads((sample / "shapes/Figure.json").read_text())
    for skin in template["children"]:
        if skin["name"] in shapes:
            renderer = skin["components"]["SkinnedMeshRenderer"]
            (sample / renderer["mesh"]).write_text(
                format_lines(make_mesh(shapes[skin["name"]], renderer["materials"], renderer["bones"], places)[0]))

    rig = find_bones(json.loads((sample / "characters/Rig.json").read_text()), [0, 0, 0], {})
    shared = json.loads((sample / "shapes/People.json").read_text())
    colliders = list(find_colliders(json.loads((sample / "characters/Colliders.json").read_text()), rig))
    for shape in sorted((sample / "shapes/characters").iterdir()):
        make_parts(sample, shape, rig, shared, colliders)


main()
