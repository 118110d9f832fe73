#!/usr/bin/env python3
"""Makes the clips by which the player's arms hold a weapon: tools/make_arms.py sample

Both hands are given by the weapon, and the arms follow from that. A key is [time, grip, turn, hand]: seconds; where the right hand is, seen
from the eye, in metres; how far the weapon looks down, to the right and is tilted, in degrees; and where the left hand is, seen from the
right one in the weapon's directions."""
import json
import math
import sys
from pathlib import Path

UPPER, LOWER = 0.28, 0.26  # of the rig's arms, in metres
PALM = (0, 0.03, 0.08)  # from the wrist to what the hand holds, seen from the weapon
COLLAR = {"R": (0.1, -0.08, -0.1), "L": (0, -0.4, 0.1)}  # seen from the eye. The left one lies below the picture, or its sleeve would fill it
COLLAR_TURN = {"R": -10, "L": 0}  # brings the shoulder forward, in degrees
RIG_COLLAR = {"R": ((0.1, -0.08, -0.1), (0.1, 0.22, 0)), "L": ((-0.1, -0.08, -0.1), (-0.1, 0.22, 0))}  # seen from the eye, and as the rig has it
SHOULDER = {"R": 0.14, "L": -0.14}

GRIP, HAND = (0.14, -0.25, 0.3), (0, 0.035, 0.27)
REST = [GRIP, (0, 0, 0), HAND]
LOW = [(0.16, -0.52, 0.2), (50, -20, 0), HAND]
TILTED = [(0.12, -0.25, 0.27), (-14, -12, -22), HAND]
AT_MAGAZINE = [TILTED[0], TILTED[1], (-0.02, -0.03, 0.13)]
WITH_MAGAZINE = [TILTED[0], TILTED[1], (-0.1, -0.3, 0.06)]
AT_BOLT = [(0.12, -0.255, 0.3), (-4, -6, -8), HAND]

CLIPS = {
    "Aim": [[0, *REST], [1.5, (0.14, -0.253, 0.3), (0.3, 0, 0), HAND], [3, *REST]],
    "Fire": [[0, *REST], [0.05, (0.14, -0.24, 0.23), (-5, 0, 1), HAND], [0.3, (0.14, -0.248, 0.29), (-1, 0, 0), HAND], [0.5, *REST]],
    "FireBolt": [
        [0, *REST],
        [0.06, (0.14, -0.23, 0.22), (-7, 0, 1), HAND],
        [0.3, *REST],
        [0.5, *AT_BOLT],
        [0.7, (0.12, -0.255, 0.25), (-8, -6, -12), HAND],
        [0.9, *AT_BOLT],
        [1.15, *REST],
    ],
    "Reload": [
        [0, *REST],
        [0.25, *TILTED],
        [0.55, *AT_MAGAZINE],
        [0.9, *WITH_MAGAZINE],
        [1.3, *WITH_MAGAZINE],
        [1.6, *AT_MAGAZINE],
        [1.8, *TILTED],
        [2, *AT_BOLT],
        [2.15, (0.12, -0.255, 0.25), (-8, -6, -12), HAND],
        [2.4, *REST],
    ],
    "ReloadTactical": [[0, *REST], [0.25, *TILTED], [0.5, *AT_MAGAZINE], [0.8, *WITH_MAGAZINE], [1.1, *AT_MAGAZINE], [1.3, *TILTED], [1.6, *REST]],
    "Draw": [[0, *LOW], [0.45, *REST]],
    "Holster": [[0, *REST], [0.35, *LOW]],
    "Bolt": [[0, *REST], [0.2, *AT_BOLT], [0.4, (0.12, -0.255, 0.25), (-8, -6, -12), HAND], [0.6, *AT_BOLT], [0.8, *REST]],
    "Look": [[0, *REST], [0.6, *TILTED], [1.6, (0.13, -0.23, 0.28), (-10, -25, -30), HAND], [2.4, *REST]],
    "Down": [[0, *LOW], [1, *LOW]],
}

SOUNDS = {  # by the second in which they begin; the bolt's lasts as long as it is pulled
    "FireBolt": [(0.45, "Bolt")],
    "Reload": [(0.45, "Magazine_Out"), (1.4, "Magazine_In"), (1.85, "Bolt")],
    "ReloadTactical": [(0.4, "Magazine_Out"), (1.0, "Magazine_In")],
}


def times(a, b):
    """Of quaternions, x y z w."""
    ax, ay, az, aw = a
    bx, by, bz, bw = b
    return (aw * bx + ax * bw + ay * bz - az * by, aw * by - ax * bz + ay * bw + az * bx, aw * bz + ax * by - ay * bx + az * bw, aw * bw - ax * bx - ay * by - az * bz)


def back(q):
    return (-q[0], -q[1], -q[2], q[3])


def turn(q, v):
    return times(times(q, (*v, 0)), back(q))[:3]


def about(axis, degrees):
    half = math.radians(degrees) / 2
    return (*(math.sin(half) * part for part in axis), math.cos(half))


def from_angles(x, y, z):
    return times(times(about((0, 1, 0), y), about((1, 0, 0), x)), about((0, 0, 1), z))


def to_angles(q):
    right, up, ahead = (turn(q, axis) for axis in ((1, 0, 0), (0, 1, 0), (0, 0, 1)))
    x = math.asin(max(-1, min(1, -ahead[1])))
    return [round(math.degrees(angle), 1) + 0.0 for angle in (x, math.atan2(ahead[0], ahead[2]), math.atan2(right[1], up[1]))]


def add(a, b, scale=1):
    return tuple(p + scale * q for p, q in zip(a, b))


def length(v):
    return math.sqrt(sum(part * part for part in v))


def unit(v):
    return add((0, 0, 0), v, 1 / length(v))


def cross(a, b):
    return (a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0])


def from_axes(right, up, ahead):
    """The turn that brings the axes there."""
    m = [[right[i], up[i], ahead[i]] for i in range(3)]
    w = math.sqrt(max(0, 1 + m[0][0] + m[1][1] + m[2][2])) / 2
    x = math.copysign(math.sqrt(max(0, 1 + m[0][0] - m[1][1] - m[2][2])) / 2, m[2][1] - m[1][2])
    y = math.copysign(math.sqrt(max(0, 1 - m[0][0] + m[1][1] - m[2][2])) / 2, m[0][2] - m[2][0])
    z = math.copysign(math.sqrt(max(0, 1 - m[0][0] - m[1][1] + m[2][2])) / 2, m[1][0] - m[0][1])
    return (x, y, z, w)


def arm(side, hold, weapon):
    """The angles of the collar, the upper and lower arm and the wrist, for a hand that holds something there."""
    collar = about((0, 1, 0), COLLAR_TURN[side])
    shoulder = add(COLLAR[side], turn(collar, (SHOULDER[side], 0, 0)))
    reach = add(add(hold, turn(weapon, PALM), -1), shoulder, -1)
    distance = min(length(reach), 0.99 * (UPPER + LOWER))
    straight = unit(reach)
    elbow = (0.5 if side == "R" else -0.3, -1, 0)
    hinge = unit(cross(straight, elbow))
    bend = math.acos((UPPER**2 + distance**2 - LOWER**2) / (2 * UPPER * distance))
    first = turn(about(hinge, math.degrees(bend)), straight)
    end = add(shoulder, first, UPPER)
    onward = unit(add(add(shoulder, straight, distance), end, -1))

    def along(direction):  # Bones lie along their own -y.
        return from_axes(hinge, add((0, 0, 0), direction, -1), cross(hinge, add((0, 0, 0), direction, -1)))

    upper, lower, wrist = along(first), along(onward), times(weapon, about((1, 0, 0), -90))
    parents = (collar, upper, lower)
    return [to_angles(collar)] + [to_angles(times(back(parent), child)) for parent, child in zip(parents, (upper, lower, wrist))]


def make(name, keys, loops):
    tracks = {f"{side}_{bone}": [] for side in "LR" for bone in ("Arm", "Arm_Upper", "Arm_Lower", "Wrist")}
    for time, grip, angles, hand in keys:
        weapon = from_angles(*angles)
        for side, hold in (("R", grip), ("L", add(grip, turn(weapon, hand)))):
            for bone, rotation in zip(("Arm", "Arm_Upper", "Arm_Lower", "Wrist"), arm(side, hold, weapon)):
                tracks[f"{side}_{bone}"].append([time, rotation])
    tracks = [{"bone": bone, "rotations": rotations} for bone, rotations in tracks.items()]
    for side, (from_eye, in_rig) in RIG_COLLAR.items():
        place = [round(part, 3) for part in add(in_rig, add(COLLAR[side], from_eye, -1))]
        tracks.append({"bone": f"{side}_Arm", "positions": [[keys[0][0], place], [keys[-1][0], place]]})
    lines = ",\n".join("    " + json.dumps(track) for track in tracks)
    events = ",\n".join(
        f'    {{"time": {time}, "method": "AnimEventPlaySound", "text": "Wpn/Foley/{sound}"}}' for time, sound in SOUNDS.get(name, [])
    )
    events = f',\n  "events": [\n{events}\n  ]' if events else ""
    return f'{{\n  "class": "AnimationClip",\n  "length": {keys[-1][0]},\n  "isLooping": {str(loops).lower()},\n  "tracks": [\n{lines}\n  ]{events}\n}}\n'


def main():
    folder = Path(sys.argv[1]) / "animations" / "arms"
    folder.mkdir(exist_ok=True)
    for name, keys in CLIPS.items():
        (folder / f"{name}.json").write_text(make(name, keys, name in ("Aim", "Down")))


if __name__ == "__main__":
    main()
