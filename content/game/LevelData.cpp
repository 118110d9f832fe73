/*
 * Reads the level definitions from a JSON file when the boot files are requested, and looks them
 * up by key from then on.
 */
#include "content/game/LevelData.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"

namespace
{

const ServiceRegistration<LevelData> service;
const BootFiles files(ProfileManager::idBoot4, &LevelData::LoadData);

} // namespace

void LevelData::LoadData(IDataFileProvider& provider)
{
    static constexpr const char* file = "SceneAssets.JSON";
    provider.RequestDataFile2(file, Bind(this, [](LevelData& self, const std::string& json) {
                                  auto levels = ZubJson::ToRequiredRecords<LevelDefinitionData>(json, file);
                                  std::set<std::string> ids;
                                  // Keys are checked before the member is replaced: a duplicate
                                  // throws and leaves the old levels in place. Without the check,
                                  // LevelDefinition would find only the first of the two.
                                  for (const LevelDefinitionData& level : levels)
                                      if (!ids.insert(level.groupID).second)
                                          throw std::invalid_argument(fmt::format("{} has two levels \"{}\".", file, level.groupID));
                                  self.levelDefinitionData = std::move(levels);
                              }));
}

const LevelDefinitionData* LevelData::LevelDefinition(std::string_view id) const
{
    // The pointer leads into the vector, so it ends with the next LoadData that succeeds.
    const auto found = std::ranges::find(levelDefinitionData, id, &LevelDefinitionData::groupID);
    return found == levelDefinitionData.end() ? nullptr : &*found;
}

#include "content/game/LevelData.described.h"
