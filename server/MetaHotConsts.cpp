/*
 * Reads the hot settings from JSON into the shared metaConsts, either when the file requested by
 * LoadData arrives or at once from the text given to UpdateData.
 */
#include "server/MetaHotConsts.h"

#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "server/GlobalVersion.h"
#include "server/ProfileManager.h"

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
    // Install has replaced the settings, so the tests have to be applied to the new ones. LoadData
    // leaves this step to its caller.
    ConcreteABTests();
    ProfileManager::Instance()->newHotTweak = false;
}

void MetaHotConstsManager::ConcreteABTests()
{
    MetaABTest::InitAll(*reflect::TypeOf<MetaHotConsts>(), &*metaConsts);
}

#include "server/MetaHotConsts.described.h"
