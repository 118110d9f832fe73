#!/usr/bin/python3
"""show_sound.py FILE.wav PICTURE.png [FROM TO]: draws a recording, or those seconds of it: how loud it is on the left and on the
right, and which frequencies it has. Tells its peaks and its loudness, too.
"""
import struct
import sys

import matplotlib
import numpy

matplotlib.use("Agg")
from matplotlib import pyplot


def read(path):
    """Samples from -1 to 1, a row for each moment, and how many there are in a second."""
    data = open(path, "rb").read()
    place = 12
    while place + 8 <= len(data):
        name, length = struct.unpack("<4sI", data[place : place + 8])
        content = data[place + 8 : place + 8 + length]
        if name == b"fmt ":
            kind, channels, rate = struct.unpack("<HHI", content[:8])
        if name == b"data":
            samples = numpy.frombuffer(content, "<f4") if kind == 3 else numpy.frombuffer(content, "<i2") / 32768
            return samples.reshape(-1, channels), rate
        place += 8 + length + length % 2
    raise ValueError(f"{path} has no samples")


def main():
    samples, rate = read(sys.argv[1])
    begin, end = (float(value) for value in (sys.argv[3:5] or (0, len(samples) / rate)))
    samples = samples[round(begin * rate) : round(end * rate)]
    for name, channel in zip(("left", "right") if samples.shape[1] == 2 else ("one channel",), samples.T):
        loudness = 20 * numpy.log10(max(1e-5, numpy.sqrt(numpy.mean(channel**2))))
        peak = numpy.argmax(abs(channel))
        print(f"{name}: peak {abs(channel[peak]):.2f} at {begin + peak / rate:.2f} s, {loudness:.1f} dB, too loud {numpy.mean(abs(channel) > 1):.2%}")

    figure, (waves, spectrum) = pyplot.subplots(2, 1, figsize=(16, 8), sharex=True, layout="constrained")
    times = begin + numpy.arange(len(samples)) / rate
    for i, channel in enumerate(samples.T):
        waves.plot(times, channel - 2 * i, linewidth=0.4)
        waves.axhline(1 - 2 * i, color="grey", linewidth=0.5)
    waves.set_ylabel("left above, right below")
    spectrum.specgram(samples.mean(axis=1) + 1e-9, NFFT=1024, Fs=rate, noverlap=512, xextent=(begin, end), vmin=-120, vmax=-30)
    spectrum.set_yscale("symlog", linthresh=500)
    spectrum.set_ylim(0, rate / 2)
    spectrum.set_ylabel("Hz")
    figure.savefig(sys.argv[2], dpi=70)


main()
