// Managers.h: the services that the program starts with.
#pragma once

/// In this order. Every other singleton is made when it is first asked for.
void CreateManagers();
