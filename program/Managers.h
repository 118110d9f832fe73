// Managers.h: the services that the program starts with.
#pragma once

/// First those whose order matters, then all that have a ServiceRegistration. Every other singleton is made when it is first asked for.
void CreateManagers();
