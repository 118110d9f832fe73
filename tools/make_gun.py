#!/usr/bin/python3
"""make_gun.py SAMPLE: makes the models of the sample's weapons, of which WeaponFactory puts guns together.

Each file in SAMPLE/shapes/weapons/ is a gun, whose grip is at the origin and which aims along z. It has parts by name, and each part:
- "shapes": a material, and rings from one end to the other: the middle, width and height of each, in metres. "round" ones have ten sides,
  others four with cut edges. They lie "along" z, or else y. What "isSkinned" is covered by the skins that players choose. "mirrored" ones are
  there on the other side, too.
- "places": points that become the objects "locator_..." of the template. Another part hangs at "MOD_" and its name, and the other one of a
  pair lies at "DummyGun", where it aims the other way. "Pivot_body" is the middle of what menus show.
- "objects": further ones that move by themselves, with their shapes and the place from which these are measured.
- "components": taken as they are.
- "movements" of these, by the names in WeaponAnimTypeID.h: for each object, at which time it is how far from its place, and turned by how
  many degrees about z. "case" is the time at which an empty one leaves the place "Port".
- "counter": where the digits of a RobotsAmmoCounterDisplay lie, seen from the right.
The part "Body" also gets a collider, and the places from which menus look at the whole gun.

A part "Barrel_2" is another barrel. A gun that is "like" another one has the places, objects and movements of its parts, unless it has its own. Templates lie in SAMPLE/weapons/, their meshes in SAMPLE/meshes/weapons/.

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
    shapes += [shape | {"rings": [[-x, *ring] for x, *ring in shape["rings"]]} for shape in shapes if shape.get("mirrored")]
    materials = list(dict.fromkeys(shape["material"] for shape in shapes))
    mesh = {"class": "Mesh", "vertices": [], "normals": [], "uvs": [], "parts": [[] for _ in materials]}
    for shape in shapes:
        add_shape(mesh, mesh["parts"][materials.index(shape["material"])], shape)
    return mesh, materials


def get_bounds(points):
    return [min(axis) for axis in zip(*points)], [max(axis) for axis in zip(*points)]


def get_corners(part):
    """Also those of its objects."""
    corners = make_mesh(part)[0]["vertices"]
    for shown in part.get("objects", {}).values():
        corners += [add(corner, shown["at"]) for corner in make_mesh(shown)[0]["vertices"]]
    return corners


def get_shown(bounds, places):
    """What menus look at: the gun, or a pair of them with room for the texts around it."""
    if "DummyGun" not in places:
        return bounds
    x, y, z = places["DummyGun"]
    low, high = get_bounds([*bounds, *([x - corner[0], y + corner[1], z - corner[2]] for corner in bounds)])
    room = 0.045  # In metres, at both ends.
    return add(low, [0, 0, -room]), add(high, [0, 0, room])


def make_views(low, high, is_pair):
    """From its right side, so that it aims to the right. Cards show it larger, rewards from ahead. In the armoury, the grips of a pair hang
    beside what can be chosen, so they are seen from further away."""
    middle = [(a + b) / 2 for a, b in zip(low, high)]
    size = max(high[2] - low[2], 2.6 * (high[1] - low[1]))
    views = {"Camera_body": (1.775 if is_pair else 1.5, -90), "Camera_card": (1.15, -90), "Camera_reward": (1.4, -130)}
    for name, (distance, yaw) in views.items():
        angle = math.radians(yaw)
        ahead = [math.sin(angle), 0, math.cos(angle)]
        position = [round(m - a * distance * size, 3) for m, a in zip(middle, ahead)]
        yield {"name": name, "position": position, "rotation": [0, yaw, 0], "components": {"WeaponViewLocator": {}}}


def write_mesh(sample, gun, name, part):
    """Returns the components that show it."""
    mesh, materials = make_mesh(part)
    path = pathlib.Path("meshes/weapons") / gun / f"{name}.json"
    (sample / path).parent.mkdir(parents=True, exist_ok=True)
    (sample / path).write_text(format_lines(mesh))
    components = {"MeshFilter": {"mesh": str(path)}, "MeshRenderer": {"materials": materials}}
    if any(shape.get("isSkinned") for shape in part["shapes"]):
        components["WeaponSkinTarget"] = {}
    return components


def make_thread(name, begin, end, curves=None):
    properties = [{"propertyName": f"transform.{each}", "curves": [{"curve": {"keys": keys}} for keys in axes]}
                  for each, axes in (curves or {}).items()]
    return {"threadComponent": name, "startTime": begin, "endTime": end, "animationProperties": properties}


def make_movement(name, movement, objects):
    """Each object has a source, which moves as the object is to move."""
    longest = 10  # In seconds: the time is that of the hands, which may hold still.
    threads, children = [], []
    for moved, keys in movement.items():
        if moved == "case":
            continue
        source = f"{name} {moved}"
        at = objects[moved]["at"]
        position = [[{"time": key[0], "value": round(at[axis] + key[axis + 1], 4)} for key in keys] for axis in range(3)]
        turn = [[{"time": 0}], [{"time": 0}], [{"time": key[0], "value": key[4]} for key in keys]]
        threads.append(make_thread(source, 0, longest, {"localPosition": position, "localEulerAngles": turn}))
        children.append({"name": source, "position": at, "components": {"WeaponAnimSource": {"animComponentID": moved}}})
    if "case" in movement:
        threads.append(make_thread(f"{name} case", movement["case"], movement["case"] + 0.2))
        children.append({"name": f"{name} case", "components": {"TimelineEvent": {"eventType": "OnEnable"}, "CaseAtEvent": {"port": "locator_Port"}}})
    for number, (thread, child) in enumerate(zip(threads, children), 1):
        thread["threadID"] = number
        child["components"]["TimelineThread"] = {"threadID": number}
    return {"name": name, "active": False,
            "components": {"WeaponAnimRoot": {"animTypeID": name}, "TimelineController": {"endTime": longest, "threadAnimations": threads},
                           "TimelineEventHandlerGeneric": {}}, "children": children}


def make_counter(counter):
    """The digits lie beside each other on a small case."""
    def show(name, mesh, **fields):
        return {"name": name, **fields, "components": {"MeshFilter": {"mesh": f"meshes/weapons/digits/{mesh}.json"},
                                                       "MeshRenderer": {"materials": ["materials/weapons/Fire.json"], "shadowCastingMode": "Off"}}}

    digits = [show(f"Digit {mesh}", mesh) for mesh in [*range(10), "none"]]
    lamps = [show("Many", "lamp", scale=[1, 0.3, 1]), show("Few", "lamp")]
    case = {"name": "Body", "scale": [0.05, 0.034, 0.004], "position": [0, -0.017, 0.003],
            "components": {"MeshFilter": {"mesh": "meshes/Cube.json"}, "MeshRenderer": {"materials": ["materials/weapons/Dark.json"]}}}
    display = {"name": "Counter", "components": {"RobotsAmmoCounterDisplay": {"units": "Units", "tens": "Tens", "warning": "Lamps"}},
               "children": [{"name": "Tens", "position": [-0.011, 0, 0], "children": digits},
                            {"name": "Units", "position": [0.007, 0, 0], "children": digits},
                            {"name": "Lamps", "position": [0.02, 0, 0], "children": lamps}]}
    return {"name": "Display", "position": counter, "rotation": [0, -90, 0], "children": [case, display]}


def make_digits(sample):
    """Of seven bars, as on a clock; none is a dash. The lamp is a single bar. They face against z."""
    bars = {"top": (0, 0.011, 0.01, 0.0024), "middle": (0, 0, 0.01, 0.0024), "bottom": (0, -0.011, 0.01, 0.0024),
            "left above": (-0.0058, 0.0055, 0.0024, 0.0092), "right above": (0.0058, 0.0055, 0.0024, 0.0092),
            "left below": (-0.0058, -0.0055, 0.0024, 0.0092), "right below": (0.0058, -0.0055, 0.0024, 0.0092)}
    names = list(bars)
    lit = {"0": "023456", "1": "46", "2": "01245", "3": "01246", "4": "1346", "5": "01236", "6": "012356", "7": "046", "8": "0123456", "9": "012346",
           "none": "1", "lamp": "35"}
    for digit, which in lit.items():
        mesh = {"class": "Mesh", "vertices": [], "normals": [], "parts": [[]]}
        for x, y, width, height in (bars[names[int(bar)]] for bar in which):
            first = len(mesh["vertices"])
            if digit == "lamp":
                x = 0
            mesh["vertices"] += [[round(x + u * width / 2, 5), round(y + v * height / 2, 5), 0] for u, v in ((-1, -1), (-1, 1), (1, 1), (1, -1))]
            mesh["normals"] += [[0, 0, -1]] * 4
            mesh["parts"][0] += [first + i for i in (0, 1, 2, 0, 2, 3)]
        path = sample / "meshes/weapons/digits" / f"{digit}.json"
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(format_lines(mesh))


def read_gun(path):
    gun = json.loads(path.read_text())
    if "like" in gun:
        model = read_gun(path.with_stem(gun.pop("like")))
        for name, part in gun.items():
            for field in ("places", "objects", "movements"):
                if field in model.get(name, {}):
                    part[field] = model[name][field] | part.get(field, {})
    return gun


def make_gun(sample, gun, parts):
    places = parts["Body"]["places"]
    hung = {name: places.get("MOD_" + name.split("_")[0], [0, 0, 0]) for name in parts}
    for name, part in parts.items():
        components = {"MetaWeaponPart": {}, **write_mesh(sample, gun, name, part), **part.get("components", {})}
        children = [{"name": f"locator_{place}", "position": position} for place, position in part.get("places", {}).items()]
        for child in children:  # The wrist, so that the palm lies below the fore-end.
            if child["name"] in ("locator_LeftHandGoalUI", "locator_LeftHandGoal") and gun != "Pistol":
                child["position"] = [round(x + y, 4) for x, y in zip(child["position"], [-0.0651, -0.0546, 0])]
                child["rotation"] = [-54.5, -90, -90] if child["name"].endswith("UI") else [0, 0, 130]
            if child["name"] == "locator_DummyGun":
                child["rotation"] = [0, 180, 0]
        if name == "Body":
            whole = get_bounds([add(corner, hung[other]) for other in parts if "_" not in other for corner in get_corners(parts[other])])
            components["BoxCollider"] = {"center": [round((a + b) / 2, 3) for a, b in zip(*whole)],
                                         "size": [round(b - a, 3) for a, b in zip(*whole)]}
            children += make_views(*get_shown(whole, places), "DummyGun" in places)
        objects = part.get("objects", {})
        movements = part.get("movements", {})
        for moved, shown in objects.items():
            target = {"WeaponAnimTarget": {"animComponentID": moved}} if any(moved in movement for movement in movements.values()) else {}
            children.append({"name": moved, "position": shown["at"], "components": {**write_mesh(sample, gun, f"{name}_{moved}", shown), **target}})
        children += [make_movement(each, movement, objects) for each, movement in movements.items()]
        if "Port" in part.get("places", {}):
            port = next(child for child in children if child["name"] == "locator_Port")
            port["components"] = {"EjectedRounds": {"shellObject": "templates/shots/Case.json", "numberOfShells": 6}}
        if "counter" in part:
            children.append(make_counter(part["counter"]))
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
        make_gun(sample, shape.stem, read_gun(shape))
    make_digits(sample)
    for shape in sorted((sample / "shapes/overlays").iterdir()):
        path = sample / "meshes/weapons/overlays" / shape.name
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(format_lines(make_overlay(json.loads(shape.read_text()))))


main()
