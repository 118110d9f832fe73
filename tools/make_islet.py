#!/usr/bin/python3
"""make_islet.py SAMPLE: makes the meshes of the islet, which are in SAMPLE/meshes/islet/.

Lengths are in metres, y points upwards. What stands in the sea has its surface at y = 0. A mesh has a part for each material, in the
order in which the scene's renderers list them. All is the same each time, as each thing has random numbers of its own.
"""
import math
import pathlib
import random
import sys

LINE = 136  # characters


def subtract(a, b):
    return [a[i] - b[i] for i in range(3)]


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def write_number(value):
    text = f"{value:.3f}".rstrip("0").rstrip(".")
    return "0" if text in ("-0", "") else text


def write_vector(vector):
    return "[" + ", ".join(write_number(x) for x in vector) + "]"


def write_list(items):
    lines, line = [], "   "
    for item in [*(f"{each}," for each in items[:-1]), f"{items[-1]}]"]:
        if len(line) + 1 + len(item) > LINE:
            lines.append(line)
            line = "   "
        line += " " + item
    return "\n".join([*lines, line])


class Mesh:
    """Triangles with flat sides. Their corners go clockwise, as one looks at them."""

    def __init__(self, parts):
        self.vertices, self.normals, self.colors = [], [], []
        self.parts = [[] for _ in range(parts)]

    def triangle(self, part, *corners):
        a, b, c = corners
        normal = cross(subtract(b, a), subtract(c, a))
        length = math.hypot(*normal)
        if length < 1e-7:
            return
        for corner in corners:
            self.parts[part].append(len(self.vertices))
            self.vertices.append(corner)
            self.normals.append([x / length for x in normal])

    def quad(self, part, a, b, c, d):
        self.triangle(part, a, b, c)
        self.triangle(part, a, c, d)

    def box(self, part, x0, y0, z0, x1, y1, z1):
        """Without a bottom."""
        self.quad(part, (x0, y0, z0), (x0, y0, z1), (x0, y1, z1), (x0, y1, z0))
        self.quad(part, (x1, y1, z0), (x1, y1, z1), (x1, y0, z1), (x1, y0, z0))
        self.quad(part, (x0, y1, z1), (x1, y1, z1), (x1, y1, z0), (x0, y1, z0))
        self.quad(part, (x0, y0, z0), (x0, y1, z0), (x1, y1, z0), (x1, y0, z0))
        self.quad(part, (x1, y0, z1), (x1, y1, z1), (x0, y1, z1), (x0, y0, z1))

    def loft(self, rings, parts, top=None):
        """A skin over rings of equally many corners, from below, with a part for each band between two of them."""
        for part, low, high in zip(parts, rings, rings[1:]):
            for i in range(len(low)):
                j = (i + 1) % len(low)
                self.quad(part, low[i], high[i], high[j], low[j])
        if top is not None:
            self.lid(top, rings[-1])

    def lid(self, part, ring):
        middle = [sum(corner[i] for corner in ring) / len(ring) for i in range(3)]
        for i, corner in enumerate(ring):
            self.triangle(part, middle, ring[(i + 1) % len(ring)], corner)

    def write(self, file):
        lists = {"vertices": self.vertices, "normals": self.normals, "colors": self.colors}
        text = "".join(f'  "{name}": [\n{write_list([write_vector(x) for x in items])},\n' for name, items in lists.items() if items)
        parts = ", ".join(f"[\n{write_list([str(i) for i in part])}" for part in self.parts)
        file.write_text(f'{{\n  "class": "Mesh",\n{text}  "parts": [{parts}]\n}}\n')


def make_ring(y, width, depth, corners, x=0, z=0, rough=None, turn=0):
    """Anticlockwise as seen from above. "rough" says for each corner how much further out it is; the turn is in radians."""
    rough = rough or [1] * corners
    angles = [turn + 2 * math.pi * i / corners for i in range(corners)]
    return [[x + width * k * math.cos(a), y, z + depth * k * math.sin(a)] for k, a in zip(rough, angles)]


# ---- Rocks in the sea

CHALK, FOOT, TURF, LEDGE, FOAM = range(5)


def add_gull(mesh, x, y, z, size=1.0, way=1):
    """It sits and looks along x, or the other way for -1."""
    head, beak = x + way * 0.3 * size, x - way * 0.52 * size
    mesh.box(FOAM, x - 0.45 * size, y + 0.1, z - 0.17 * size, x + 0.35 * size, y + 0.1 + 0.36 * size, z + 0.17 * size)
    mesh.box(FOAM, head - 0.13 * size, y + 0.4 * size, z - 0.12 * size, head + 0.13 * size, y + 0.72 * size, z + 0.12 * size)
    mesh.box(FOOT, beak - 0.12 * size, y + 0.3 * size, z - 0.14 * size, beak + 0.12 * size, y + 0.42 * size, z + 0.14 * size)


def add_stack(mesh, seed, place, size, corners, ledges=2, grass=True, tilt=0.04, gulls=False):
    """A pillar of chalk with a dark foot that the sea wets, slanting layers, some of which stand out, and turf on top. Gulls sit on the
    ledges of its front, which looks towards -z."""
    numbers = random.Random(seed)
    (x, z), (width, height, depth) = place, size
    rough = [numbers.uniform(0.78, 1.18) for _ in range(corners)]
    turn = numbers.uniform(0, 1)

    def ring(y, scale, wild=0.0, slants=True):
        out = [scale * k * (1 - numbers.uniform(0, wild)) for k in rough]
        return [[x + a, y + (tilt * (a + 0.5 * b) if slants else 0), z + b]
                for a, _, b in make_ring(0, width, depth, corners, 0, 0, out, turn)]

    def narrow(corner, scale, rise):
        return [x + (corner[0] - x) * scale, corner[1] + rise, z + (corner[2] - z) * scale]

    rings = [ring(-1, 1.06, 0, False), ring(1.2, 1.02, 0, False), ring(1.7, 0.94, 0, False)]
    parts = [FOOT, FOOT]
    scale = 0.95
    for k in range(ledges):
        low = ring(1.9 + (height - 1.9) * (k + 1 + numbers.uniform(-0.25, 0.2)) / (ledges + 1), scale, 0.05)
        high = [narrow(corner, 0.985, height * 0.018) for corner in low]
        step = [narrow(corner, 1 - numbers.choice((0.01, 0.03, 0.1, 0.2)), 0.1) for corner in high]
        rings += [low, high, step]
        parts += [CHALK, LEDGE, CHALK]
        scale *= numbers.uniform(0.86, 0.93)
        for a, b in zip(high, step):
            if gulls and b[2] < z - 0.4 * depth and numbers.random() < 0.6:
                add_gull(mesh, (a[0] + b[0]) / 2, b[1], (a[2] + b[2]) / 2, 1.1, numbers.choice((-1, 1)))
    top = ring(height, scale * 0.95, 0.08)
    rings.append(top)
    parts.append(CHALK)
    if grass:
        rings += [[narrow(corner, 1.05, 0.2) for corner in top], [narrow(corner, 0.6, 0.5 + height * 0.05) for corner in top]]
        parts += [TURF, TURF]
    mesh.loft(rings, parts, TURF if grass else CHALK)
    inner, outer = ring(0.03, 1.05, 0, False), ring(0.03, 1.2, 0.1, False)
    for i in range(corners):
        j = (i + 1) % corners
        mesh.quad(FOAM, inner[i], inner[j], outer[j], outer[i])


def make_needles():
    """A headland, and what the sea has left beside it."""
    mesh = Mesh(5)
    add_stack(mesh, 3, (-6, 4), (15, 17, 10), 12, 2, True, 0.06, gulls=True)
    add_stack(mesh, 5, (15, -3), (4.4, 12.5, 4), 8, 2, True, -0.08, gulls=True)
    add_stack(mesh, 8, (24.5, -5), (2.3, 5.5, 2.2), 7, 1, False, 0.1)
    return mesh


def make_arch():
    """Its legs stand at x = 9.5 and -10, where a headland begins."""
    mesh = Mesh(5)
    add_stack(mesh, 11, (-23, 3), (14, 18.5, 10), 12, 2, True, 0.05, gulls=True)
    add_stack(mesh, 15, (20.5, -2), (1.9, 6, 2), 7, 1, False, -0.1)
    # Along the arch, from one leg to the other: x and y within and without, and how deep it is.
    sections = [((6.3, -1), (12.6, -1), 4.6), ((6.2, 1.5), (12.1, 1.5), 4.4), ((6.3, 5.5), (11, 6.5), 3.9), ((5.3, 9.2), (10.7, 12), 3.7),
                ((3, 11.8), (8.9, 16.2), 3.1), ((0, 12.7), (2, 17.4), 3.3), ((-3, 12), (-5, 18.2), 3.9), ((-5.2, 9.8), (-11, 19.2), 4.4),
                ((-6.2, 6), (-15, 14), 5), ((-6.6, 1.5), (-16, 1.5), 5.2), ((-7, -1), (-16, -1), 5.4)]
    for i, ((a, c, w), (b, d, v)) in enumerate(zip(sections, sections[1:])):
        is_wet, is_top = i in (0, 9), 4 <= i <= 6
        side = FOOT if is_wet else CHALK
        e, f = [[(p[0] + q[0]) / 2, (p[1] + q[1]) / 2] for p, q in ((a, c), (b, d))]  # The faces bulge in the middle.
        mesh.quad(side, (*a, -w * 0.85), (*b, -v * 0.85), (*f, -v * 1.12), (*e, -w * 1.12))
        mesh.quad(side, (*e, -w * 1.12), (*f, -v * 1.12), (*d, -v), (*c, -w))
        mesh.quad(side, (*e, w), (*f, v), (*b, v * 0.85), (*a, w * 0.85))
        mesh.quad(side, (*c, w), (*d, v), (*f, v), (*e, w))
        mesh.quad(FOOT if is_wet else LEDGE, (*a, w * 0.85), (*b, v * 0.85), (*b, -v * 0.85), (*a, -w * 0.85))
        mesh.quad(TURF if is_top else side, (*c, -w), (*d, -v), (*d, v), (*c, w))
        if is_top:  # The turf hangs over.
            edge = (*c, -w * 1.03), (c[0], c[1] - 0.7, -w * 1.06), (d[0], d[1] - 0.7, -v * 1.06), (*d, -v * 1.03)
            mesh.quad(TURF, *edge)
            mesh.quad(TURF, *reversed(edge))
    add_gull(mesh, 5, 17, -2.5, 1.2)
    add_gull(mesh, 1, 17.5, -2.6, 1.2, -1)
    return mesh


def make_crag():
    """Fills about the same space as the upper half of meshes/Lump.json, which stops the bullets there. Chalk, ledges, turf."""
    mesh = Mesh(3)
    numbers = random.Random(27)
    corners = 9
    rough = [numbers.uniform(0.84, 1.1) for _ in range(corners)]

    def ring(y, scale, wild=0.07, slant=0.1):
        placed = []
        for x, _, z in make_ring(0, 0.5 * scale, 0.5 * scale, corners, 0, 0, rough, 0.2):
            k = 1 - numbers.uniform(0, wild)
            placed.append([x * k, y + slant * (x - 0.4 * z), z * k])
        return placed

    rings = [(-0.2, 1.02, 0), (0.04, 1, 0, 0.02), (0.07, 0.93, 0.04), (0.25, 0.88, 0.1), (0.26, 0.76, 0.16), (0.39, 0.62, 0.12),
             (0.42, 0.6, 0.05), (0.46, 0.34)]
    mesh.loft([ring(*each) for each in rings], [1, 1, 0, 0, 0, 2, 2], 2)
    return mesh


# ---- Buildings

def make_hut():
    """Its walls are 7 x 3 x 5. The gables are painted, and look along z."""
    mesh = Mesh(5)
    wall, roof, trim, dark, stone = range(5)
    mesh.box(trim, -3.5, 0, -2.49, 3.5, 3, 2.49)
    mesh.quad(wall, (-3.5, 0, -2.5), (-3.5, 3, -2.5), (3.5, 3, -2.5), (3.5, 0, -2.5))
    mesh.quad(wall, (3.5, 0, 2.5), (3.5, 3, 2.5), (-3.5, 3, 2.5), (-3.5, 0, 2.5))
    mesh.triangle(wall, (-3.5, 3, -2.5), (0, 4.3, -2.5), (3.5, 3, -2.5))
    mesh.triangle(wall, (3.5, 3, 2.5), (0, 4.3, 2.5), (-3.5, 3, 2.5))
    for side in (-1, 1):
        def add(part, *corners, side=side):
            mesh.quad(part, *(corners if side < 0 else reversed(corners)))
        x, eaves, ridge, thick = side * 3.95, 2.78, 4.3, 0.2
        add(roof, (x, eaves + thick, -2.9), (x, eaves + thick, 2.9), (0, ridge + thick, 2.9), (0, ridge + thick, -2.9))
        add(trim, (x, eaves, -2.9), (x, eaves + thick, -2.9), (0, ridge + thick, -2.9), (0, ridge, -2.9))
        add(trim, (0, ridge, 2.9), (0, ridge + thick, 2.9), (x, eaves + thick, 2.9), (x, eaves, 2.9))
        add(trim, (x, eaves, -2.9), (x, eaves, 2.9), (x, eaves + thick, 2.9), (x, eaves + thick, -2.9))
        add(roof, (0, ridge, -2.9), (0, ridge, 2.9), (x, eaves, 2.9), (x, eaves, -2.9))
    mesh.box(stone, -3.56, 0, -2.56, 3.56, 0.35, 2.56)
    mesh.box(trim, -3.56, 0.35, -2.56, -3.3, 2.9, -2.4)
    mesh.box(trim, 3.3, 0.35, -2.56, 3.56, 2.9, -2.4)
    mesh.box(stone, 1.5, 3.2, 0.6, 2.3, 5.1, 1.4)
    mesh.box(trim, 1.4, 5.1, 0.5, 2.4, 5.25, 1.5)
    mesh.box(trim, 0.8, 0, -2.6, 2.0, 2.15, -2.5)
    mesh.box(dark, 0.95, 0, -2.64, 1.85, 2.0, -2.5)
    for x, y, width, height in ((-1.5, 1.1, 0.9, 0.9), (0, 3.2, 0.5, 0.5)):
        mesh.box(trim, x - width / 2 - 0.12, y - 0.12, -2.6, x + width / 2 + 0.12, y + height + 0.12, -2.5)
        mesh.box(dark, x - width / 2, y, -2.63, x + width / 2, y + height, -2.5)
        mesh.box(trim, x - 0.04, y, -2.66, x + 0.04, y + height, -2.5)
    for x in (-3.5, 3.5):
        for z in (-1.0, 1.1):
            mesh.box(trim, min(x, x * 1.0286), 1.0, z - 0.52, max(x, x * 1.0286), 2.1, z + 0.52)
            mesh.box(dark, min(x, x * 1.0371), 1.12, z - 0.4, max(x, x * 1.0371), 1.98, z + 0.4)
    return mesh


def make_tower():
    """Bands of two colours on a foot of stone, a little narrower than the cylinders that stop bullets there."""
    mesh = Mesh(3)
    rings = [(0, 2.35), (0.7, 2.25), (0.7, 2.08), (3.2, 1.98), (5.6, 1.89), (8.0, 1.8), (10.4, 1.71), (13, 1.62)]
    mesh.loft([make_ring(y, radius, radius, 10, turn=math.radians(18)) for y, radius in rings], [2, 2, 0, 1, 0, 1, 0])
    return mesh


def make_planks():
    """A landing of 30 x 3 with posts along the water, in planks of two colours."""
    mesh = Mesh(3)
    numbers = random.Random(2)
    x = -15
    while x < 14.9:
        width = min(numbers.uniform(0.5, 0.8), 15 - x)
        part = numbers.choice((0, 0, 1))
        z0 = -1.5 + numbers.uniform(-0.12, 0.05)
        top = numbers.uniform(0.05, 0.075)
        mesh.box(part, x + 0.03, -0.3 if x > 7 else 0, z0, x + width - 0.03, top, 1.5 + numbers.uniform(-0.05, 0.12))
        x += width
    for x in (-14, -8, -2, 4, 10, 14.5):
        mesh.box(2, x - 0.13, -1.6, -1.85, x + 0.13, 0.7, -1.59)
    return mesh


def make_bunting():
    """Flags of three materials on a line from (0, 0, 0) to (10, 0, 0)."""
    mesh = Mesh(4)
    count, line = 14, 3
    places = [(10 * i / count, -1.1 * math.sin(math.pi * i / count)) for i in range(count + 1)]
    for i, (a, b) in enumerate(zip(places, places[1:])):
        def strip(z, a=a, b=b):
            return (*a, z), (a[0], a[1] + 0.05, z), (b[0], b[1] + 0.05, z), (*b, z)
        mesh.quad(line, *strip(-0.02))
        mesh.quad(line, *reversed(strip(0.02)))
        left, right = (a[0] + 0.1, a[1], 0), (b[0] - 0.1, b[1], 0)
        tip = ((left[0] + right[0]) / 2, (left[1] + right[1]) / 2 - 0.62, 0.06)
        mesh.triangle(i % 3, left, right, tip)
        mesh.triangle(i % 3, *[(x, y, z + 0.04) for x, y, z in (left, tip, right)])
    for i in range(len(mesh.normals)):  # Flags shine as if the sun always came through them.
        if i not in mesh.parts[line]:
            mesh.normals[i] = [0.57, 0.42, -0.71]
    return mesh


def make_net():
    """Hangs down to the ground, 2.6 wide and 2.1 high: the net, its cords, and the floats along its lower edge."""
    mesh = Mesh(3)
    net, cord, cork = range(3)
    columns, width, height = 6, 2.6, 2.1
    places = [width * (i / columns - 0.5) for i in range(columns + 1)]
    edge = [0.1 + 0.1 * (i % 2) for i in range(columns + 1)]

    def add(part, corners, depth):
        mesh.quad(part, *[(x, y, -depth) for x, y in corners])
        mesh.quad(part, *[(x, y, depth) for x, y in reversed(corners)])

    for i in range(columns):
        add(net, [(places[i], edge[i]), (places[i], height), (places[i + 1], height), (places[i + 1], edge[i + 1])], 0.02)
        mesh.box(cork, places[i] + 0.12, 0.06, -0.07, places[i] + 0.32, 0.2, 0.07)
    for i in range(columns - 1):
        for a, b in ((i, i + 2), (i + 2, i)):
            low, high, half = places[a], places[b], 0.025
            add(cord, [(low - half, edge[a]), (high - half, height), (high + half, height), (low + half, edge[a])], 0.03)
    return mesh


# ---- The ground

def make_heath():
    """Low cushions with heads of flowers, 1 x 1 x 1 in all."""
    mesh = Mesh(3)
    numbers = random.Random(9)
    flowers = 2
    cushions = [(0, 0, 0.3, 1, 0), (-0.26, 0.1, 0.22, 0.75, 0), (0.25, -0.14, 0.22, 0.8, 1), (0.22, 0.24, 0.2, 0.65, 0),
                (-0.12, -0.3, 0.16, 0.6, 0), (-0.36, -0.16, 0.13, 0.5, 1), (0.42, 0.1, 0.1, 0.45, 0), (-0.1, 0.36, 0.14, 0.5, 1)]
    for x, z, size, height, part in cushions:
        corners = 7
        rough = [numbers.uniform(0.85, 1.12) for _ in range(corners)]
        turn = numbers.uniform(0, 1)
        rings = [(0, size), (height * 0.6, size * 0.82), (height, size * 0.35)]
        mesh.loft([make_ring(y, radius, radius, corners, x, z, rough, turn) for y, radius in rings], [0, part], part)
        for _ in range(int(size * 26)):
            angle, out = numbers.uniform(0, 2 * math.pi), numbers.uniform(0.2, 0.95)
            at = x + size * out * math.cos(angle), z + size * out * math.sin(angle)
            y = height * (1 - 0.45 * out * out)
            mesh.loft([make_ring(y, 0.02, 0.03, 4, *at), make_ring(y + 0.22, 0.026, 0.04, 4, *at)], [flowers], flowers)
    return mesh


def make_shoals():
    """What lies around the shore, which is a cylinder with ten corners: its wet foot, foam, light water, and deeper water."""
    mesh = Mesh(4)
    numbers = random.Random(33)
    width, depth = 54, 46
    corners = [(0.476, 0.155), (0.294, 0.405), (0, 0.5), (-0.294, 0.405), (-0.476, 0.155), (-0.476, -0.155), (-0.294, -0.405), (0, -0.5),
               (0.294, -0.405), (0.476, -0.155)]
    shore = []
    for (x, z), (u, w) in zip(corners, corners[1:] + corners[:1]):
        shore += [(x * width, z * depth), ((x + u) / 2 * width, (z + w) / 2 * depth)]

    def ring(distance, y, wild):
        placed = []
        for x, z in shore:
            length = math.hypot(x, z)
            k = (length + distance * (1 + numbers.uniform(-wild, wild))) / length
            placed.append([x * k, y, z * k])
        return placed

    mesh.loft([ring(0.5, -0.62, 0.3), [[x * 1.002, -0.3, z * 1.002] for x, z in shore]], [0])
    rings = [ring(0.3, -0.575, 0), ring(1.5, -0.575, 0.4), ring(9, -0.585, 0.35), ring(24, -0.593, 0.3)]
    for part, inner, outer in zip((1, 2, 3), rings, rings[1:]):
        for i in range(len(shore)):
            j = (i + 1) % len(shore)
            mesh.quad(part, inner[i], inner[j], outer[j], outer[i])
    return mesh


def make_turf():
    """Flat on the ground: grass along the shore and behind the huts, and a trodden way from the landing to their doors."""
    mesh = Mesh(2)
    numbers = random.Random(17)
    for x, z, width, depth in ((-17, 9, 6, 8), (-4, 25, 9, 3.5), (17.5, 12, 5, 7), (-8.5, 16.5, 5, 3), (5, 17.6, 3.6, 2.2),
                               (-16, -1, 4, 5), (20, 1, 3.5, 4)):
        mesh.lid(0, make_ring(0.015, width, depth, 11, x, z, [numbers.uniform(0.8, 1.2) for _ in range(11)]))
    way = [(2, -8, 1.6), (1.8, -3, 1.4), (3, 2, 1.3), (2.6, 6.5, 1.2), (0.8, 11.5, 1.1), (0.4, 15.4, 0.9)]
    for (x, z, w), (u, v, k) in zip(way, way[1:]):
        mesh.quad(1, (x - w, 0.012, z), (u - k, 0.012, v), (u + k, 0.012, v), (x + w, 0.012, z))
    return mesh


# ---- The sky

# By the height above the horizon in degrees, then the lower and the upper edge of clouds.
SKIES = {
    "Sky": ([(-4, (0.97, 0.90, 0.80)), (0.4, (0.97, 0.90, 0.80)), (2.2, (0.95, 0.90, 0.83)), (4.5, (0.80, 0.90, 0.88)),
             (8, (0.62, 0.84, 0.88)), (15, (0.46, 0.75, 0.85)), (32, (0.34, 0.64, 0.80)), (89, (0.28, 0.56, 0.76))],
            (1, 0.86, 0.76), (1, 0.97, 0.92)),
    "SkyNoon": ([(-4, (0.80, 0.92, 0.95)), (0.4, (0.80, 0.92, 0.95)), (4.5, (0.66, 0.86, 0.94)), (15, (0.42, 0.72, 0.90)),
                 (32, (0.27, 0.58, 0.84)), (89, (0.18, 0.45, 0.76))],
                (0.86, 0.93, 0.97), (1, 1, 1)),
    "SkyDusk": ([(-4, (0.99, 0.66, 0.42)), (0.4, (0.99, 0.66, 0.42)), (3, (0.98, 0.58, 0.44)), (7, (0.90, 0.50, 0.50)),
                 (14, (0.68, 0.43, 0.56)), (28, (0.42, 0.36, 0.57)), (89, (0.22, 0.24, 0.46))],
                (1, 0.74, 0.40), (0.80, 0.42, 0.46)),
    "SkyDawn": ([(-4, (0.98, 0.80, 0.78)), (0.4, (0.98, 0.80, 0.78)), (3, (0.96, 0.76, 0.80)), (8, (0.82, 0.72, 0.86)),
                 (18, (0.62, 0.66, 0.86)), (40, (0.46, 0.57, 0.80)), (89, (0.36, 0.48, 0.74))],
                (1, 0.80, 0.66), (0.94, 0.80, 0.88)),
    "SkyStorm": ([(-4, (0.68, 0.69, 0.62)), (0.4, (0.68, 0.69, 0.62)), (2.5, (0.60, 0.63, 0.61)), (6, (0.42, 0.49, 0.55)),
                  (14, (0.30, 0.37, 0.46)), (35, (0.23, 0.29, 0.39)), (89, (0.17, 0.22, 0.31))],
                 (0.80, 0.76, 0.62), (0.32, 0.38, 0.47)),
}


def make_sky(tones, low, high):
    """A dome of radius 0.5 with long, flat clouds, which are lit from below."""
    mesh = Mesh(1)
    sides = 24

    def at(height, angle, radius=0.5):
        height = math.radians(height)
        return [radius * math.cos(height) * math.cos(angle), radius * math.sin(height), radius * math.cos(height) * math.sin(angle)]

    def add_band(rings):
        """Between two lists of (place, color), the lower one first."""
        first, count = len(mesh.vertices), len(rings[0])
        for place, color in (corner for ring in rings for corner in ring):
            mesh.vertices.append(place)
            mesh.normals.append([0, -1, 0])
            mesh.colors.append([*(x / 2 for x in color), 0.5])  # The shader doubles them.
        for i in range(first, first + count - 1):
            mesh.parts[0] += [i, i + 1, i + 1 + count, i, i + 1 + count, i + count]

    angles = [2 * math.pi * i / sides for i in range(sides + 1)]
    for lower, upper in zip(tones, tones[1:]):
        add_band([[(at(height, angle), color) for angle in angles] for height, color in (lower, upper)])
    # From north clockwise and above the horizon, how wide and how thick, all in degrees.
    for azimuth, height, width, thick in ((-17, 5.6, 16, 0.55), (-9, 6.5, 11, 0.4), (7, 4.4, 12, 0.45), (24, 7.2, 18, 0.7),
                                          (31, 6.2, 9, 0.4), (-48, 9, 22, 0.9), (-70, 6, 18, 0.6), (60, 8, 20, 0.8), (100, 7, 26, 0.8),
                                          (160, 9, 30, 1), (-130, 8, 28, 0.9), (3, 13, 20, 0.9), (-25, 15, 18, 0.8)):
        below, above = [], []
        for i in range(13):
            part = i / 12
            angle = math.radians(90 - azimuth + (part - 0.5) * width)
            swell = math.sin(math.pi * part) ** 0.6
            below.append((at(height - thick * 0.25 * swell, angle, 0.48), low))
            above.append((at(height + thick * swell * (0.75 + 0.25 * math.sin(9 * part + azimuth)), angle, 0.48), high))
        add_band([below, above])
    return mesh


def main():
    folder = pathlib.Path(sys.argv[1]) / "meshes" / "islet"
    folder.mkdir(parents=True, exist_ok=True)
    meshes = {"Needles": make_needles, "Arch": make_arch, "Crag": make_crag, "Hut": make_hut, "Tower": make_tower, "Planks": make_planks,
              "Bunting": make_bunting, "Net": make_net, "Heath": make_heath, "Shoals": make_shoals, "Turf": make_turf}
    for name, make in meshes.items():
        make().write(folder / f"{name}.json")
    for name, colors in SKIES.items():
        make_sky(*colors).write(folder / f"{name}.json")


if __name__ == "__main__":
    main()
