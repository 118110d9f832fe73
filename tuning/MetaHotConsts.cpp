/*
 * Parses the hot constants from JSON into one shared object, either through a request to the
 * provider or straight from given text.
 */
#include "tuning/MetaHotConsts.h"

#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "server/GlobalVersion.h"

namespace
{

void Install(std::string_view json)
{
    MetaHotConstsManager::metaConsts = ZubJson::ToObject<MetaHotConsts>(json, ZubJson::JsonLib::MapperJson);
}

} // namespace

void MetaHotConstsManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile(GlobalVersion::HotTweakFileName(), Bind(&Install));
}

void MetaHotConstsManager::UpdateData(std::string_view json)
{
    Install(json);
    // This has to follow the install, which replaces the whole object that is handed to the tests.
    ConcreteABTests();
    ProfileManager::Instance()->newHotTweak = false;
}

void MetaHotConstsManager::ConcreteABTests()
{
    MetaABTest::InitAll(*reflect::TypeOf<MetaHotConsts>(), &*metaConsts);
}

#include "tuning/MetaHotConsts.described.h"
