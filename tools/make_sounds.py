#!/usr/bin/python3
"""make_sounds.py FOLDER: makes the sample content's sounds.

FOLDER/Clips.json holds lists of notes by the name of their clip; each becomes NAME.wav. A note has a "wave" (sine, square or
noise), "start" and "length" in seconds, "from" and "to" in hertz, a "volume" from 0 to 1, and a "fade": 0 holds it, 5 lets
it die away quickly. Over its "edge" in seconds it swells and ends, so that it doesn't click.

A clip that is played again and again is {"loop": seconds, "notes": [...]}: what lasts beyond its end sounds at its beginning.
"""
import array
import json
import math
import pathlib
import random
import sys
import wave

SAMPLES_PER_SECOND = 22050
LOUD = 0.7  # what is louder is pressed together, as a microphone does; the loudest is 1


def render(note):
    length = note["length"]
    volume = note.get("volume", 0.5)
    fade = note.get("fade", 3)
    first = note.get("from", 440)
    last = note.get("to", first)
    shape = note.get("wave", "sine")
    edge = note.get("edge", 0.005)
    noise = random.Random(1)
    phase = value = 0.0
    for i in range(round(length * SAMPLES_PER_SECOND)):
        time = i / SAMPLES_PER_SECOND
        frequency = first + (last - first) * time / length
        phase += frequency / SAMPLES_PER_SECOND
        if shape == "noise":  # what is left above the frequency gets quieter
            value += (noise.uniform(-1, 1) - value) * min(1, 2 * math.pi * frequency / SAMPLES_PER_SECOND)
        else:
            value = math.sin(2 * math.pi * phase)
            if shape == "square":
                value = math.copysign(0.5, value)
        swell = min(1, time / edge, (length - time) / edge)
        if shape == "noise":  # two that overlap are as loud as one
            swell = math.sqrt(swell)
        yield value * volume * swell * math.exp(-fade * time / length)


def press(value):
    beyond = abs(value) - LOUD
    return value if beyond < 0 else math.copysign(LOUD + (1 - LOUD) * math.tanh(beyond / (1 - LOUD)), value)


def make_clip(clip):
    notes = clip["notes"] if "loop" in clip else clip
    end = clip["loop"] if "loop" in clip else max(note.get("start", 0) + note["length"] for note in notes)
    mix = [0.0] * round(end * SAMPLES_PER_SECOND)
    for note in notes:
        start = round(note.get("start", 0) * SAMPLES_PER_SECOND)
        for i, value in enumerate(render(note), start):
            if i < len(mix) or "loop" in clip:
                mix[i % len(mix)] += value
    return array.array("h", (round(32000 * press(value)) for value in mix))


def main():
    folder = pathlib.Path(sys.argv[1])
    for name, clip in json.loads((folder / "Clips.json").read_text()).items():
        with wave.open(str(folder / f"{name}.wav"), "wb") as file:
            file.setparams((1, 2, SAMPLES_PER_SECOND, 0, "NONE", ""))
            file.writeframes(make_clip(clip).tobytes())


main()
