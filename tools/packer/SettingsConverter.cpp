// Settings are checked here and read by the game as they are.

#include "tools/packer/Converter.h"

#include "engine/core/Suggest.h"
#include "engine/core/Text.h"
#include "game/tables/BattleConfig.h"
#include "game/tables/Config.h"
#include "game/tables/DisplayInfo.h"
#include "game/tables/GameConfig.h"
#include "game/tables/SettingsError.h"

namespace
{

template <class Settings>
void Check(std::string_view json, const std::string& file)
{
	// The loaded object is a temporary and is dropped at once. What matters is whether Load
	// throws, because Convert catches the SettingsError and turns it into faults.
	Settings().Load(json, file);
}

struct SettingsAsset
{
	const char* file;
	const char* address;
	void (*check)(std::string_view json, const std::string& file);
};

// Each row ties a source path to the address it is packed under and to the class whose Load has to
// accept it. Several files share LobbyUnitInfo because one class reads them all. A new settings
// file needs a row here, or Convert refuses it.
const SettingsAsset kSettings[] = {
	{ "settings/GameConfig.json", "gameconfig.asset", &Check<GameConfig> },
	{ "settings/BattleConfig.json", "battleConfig.asset", &Check<BattleConfig> },
	{ "settings/TacticsAnalysisUnitInfo.json", "tacticsanalysisunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/EquipmentUnitInfo.json", "equipmentunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/LobbyUnitInfo.json", "lobbyunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/WeaponUnitInfo.json", "weaponunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/BookUnitInfo.json", "bookunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/BookDetailUnitInfo.json", "bookdetailunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/TowerUnitInfo.json", "towerunitinfo.asset", &Check<LobbyUnitInfo> },
	{ "settings/GachaUnitInfo.json", "gachaunitinfo.asset", &Check<GachaUnitInfo> },
	{ "settings/WeaponPrefabInfo.json", "weaponprefabinfo.asset", &Check<WeaponPrefabInfo> },
	{ "settings/UnitSkillColorInfo.json", "unitskillcolorinfo.asset", &Check<UnitSkillColorInfo> },
	{ "settings/LobbyUnitTouchInfo.json", "lobbyunittouchInfo.asset", &Check<LobbyUnitTouchInfo> },
	{ "settings/TowerTouchInfo.json", "towertouchinfo.asset", &Check<TowerTouchInfo> },
	{ "System/Config.json", "System/Config.json", &Check<Config> },
};

class SettingsConverter : public Converter
{
public:
	std::string JobOf(std::string_view path) const override
	{
		// The path itself is the job's name, so every settings file is a job of its own, and
		// Convert may take just the front file. Under System/ only Config.json is accepted.
		return path.starts_with("settings/") || path == "System/Config.json" ? std::string(path) : std::string();
	}
	std::string Version() const override { return "settings 1"; }

	Converted Convert(const Job& job, Faults& faults) const override
	{
		const SourceFile& file = *job.files.front();
		std::vector<std::string> names;
		for (const SettingsAsset& settings : kSettings)
		{
			// Names are gathered on the way, so when no row matches, the list is complete for the
			// suggestion below.
			names.push_back(settings.file);
			if (settings.file != file.path)
				continue;
			std::string json = file.Read();
			try
			{
				settings.check(json, file.path);
			}
			catch (const SettingsError& error)
			{
				// One error can carry several complaints, one on each line, and each becomes a
				// separate fault.
				ForEachPiece(error.what(), '\n', [&](std::string_view fault) { faults.Add(std::string(fault)); });
			}
			// The text is moved out only after the check has read it, and it is packed unchanged
			// even if there were faults.
			return { { { settings.address, std::move(json) } }, {} };
		}
		faults.Add({ file.path }, "Nobody reads these settings. " + Suggest(file.path, names));
		return {};
	}
};

} // namespace

std::unique_ptr<Converter> MakeSettingsConverter() { return std::make_unique<SettingsConverter>(); }
