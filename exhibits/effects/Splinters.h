// Splinters.h: bits that fly off what a shot has hit.
#pragma once

class Renderer;
class SceneObject;
struct Vector3;

/// The template has the particles. They look like the surface.
void ThrowSplinters(const SceneObject& original, const Renderer& surface, Vector3 place, Vector3 direction);
