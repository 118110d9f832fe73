#!/usr/bin/env python3
"""make_skinned_mesh.py BONES MESH: makes a tube that bends at its joints.

BONES is a list of joints from one end of a limb to the other, each with its place "at" and the tube's "width" there, in metres. Every
joint but the last is a bone, in this order, which is not turned at rest. Within a quarter of a bone's length from a joint, both bones
around it move the tube. MESH is a mesh for a SkinnedMeshRenderer.
"""
import json
import math
import sys

SIDES = 8
RINGS = 8  # for each bone


def subtract(a, b):
    return [x - y for x, y in zip(a, b)]


def cross(a, b):
    return [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]]


def normalize(a):
    length = math.hypot(*a)
    return [x / length for x in a]


def weigh(bone, t, bone_count):
    """The bones that move a ring, which lies at t (0 to 1) along this one."""
    if t < 0.25 and bone > 0:
        return [[bone, bone - 1], [0.5 + 2 * t, 0.5 - 2 * t]]
    if t > 0.75 and bone + 1 < bone_count:
        return [[bone, bone + 1], [2.5 - 2 * t, 2 * t - 1.5]]
    return [[bone], [1]]


def main():
    joints = json.load(open(sys.argv[1]))
    mesh = {"class": "Mesh", "vertices": [], "normals": [], "boneWeights": [], "bindPoses": [], "parts": [[]]}
    bone_count = len(joints) - 1
    for bone, (first, last) in enumerate(zip(joints, joints[1:])):
        mesh["bindPoses"].append([1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, *(-x for x in first["at"]), 1])
        along = normalize(subtract(last["at"], first["at"]))
        aside = normalize(cross(along, [0, 0, 1] if abs(along[2]) < 0.9 else [0, 1, 0]))
        ahead = cross(along, aside)
        for ring in range(RINGS + 1):
            t = ring / RINGS
            radius = (first["width"] * (1 - t) + last["width"] * t) / 2
            for side in range(SIDES):
                angle = 2 * math.pi * side / SIDES
                normal = [math.cos(angle) * x + math.sin(angle) * y for x, y in zip(aside, ahead)]
                place = [a * (1 - t) + b * t + radius * n for a, b, n in zip(first["at"], last["at"], normal)]
                corner, beside = len(mesh["vertices"]), len(mesh["vertices"]) - side + (side + 1) % SIDES
                if ring > 0:
                    mesh["parts"][0] += [corner - SIDES, beside - SIDES, corner, corner, beside - SIDES, beside]
                mesh["vertices"].append([round(x, 4) for x in place])
                mesh["normals"].append([round(x, 3) for x in normal])
                mesh["boneWeights"].append(weigh(bone, t, bone_count))
    fields = (f"  {json.dumps(name)}: {json.dumps(value)}" for name, value in mesh.items())
    open(sys.argv[2], "w").write("{\n" + ",\n".join(fields) + "\n}\n")


main()
