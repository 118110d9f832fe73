always_optimise(sceneio/SceneReader.cpp)
