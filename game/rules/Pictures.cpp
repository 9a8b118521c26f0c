/*
 * Builds sprite names and texture paths from enum values and table rows, as text only. Fixed
 * sprite names are looked up by position through Pick, numbered ones are formatted. Paths are put
 * together in layers: a name, then a language suffix if wanted, then folder and extension through
 * File or Png. An empty name stays empty through these layers, so a caller can tell that there is
 * no picture instead of getting a bare folder or a lone extension.
 */
#include "game/rules/Pictures.h"

#include "game/base/FLocalizeString.h"
#include "game/base/Utility.h"
#include "game/state/GameInfo.h"

#include <initializer_list>

// Sprites -------------------------------------------------------------------------------------------------------------

/// By the place in the list, which begins with `first`.
template <class E>
static std::string_view Pick(E value, int first, std::initializer_list<std::string_view> names)
{
	// A value below `first` becomes negative and wraps to a huge size_t, so the one comparison
	// below catches both ends: value 0 with `first` 1 gives an empty name.
	const auto place = static_cast<size_t>(static_cast<int>(value) - first);
	// The returned view outlives the list only because the names are string literals; don't pass
	// names built at run time.
	return place < names.size() ? names.begin()[place] : std::string_view();
}

std::string_view GetGoodsIconName(eGOODSTYPE type)
{
	// The order must follow the enum's values; a name put in the middle shifts all those after it.
	return Pick(type, 0, { "Goods_Gold", "Goods_Cash", "Goods_AcademyCoin", "Goods_DesireGacha", "Goods_TCash" });
}

std::string_view GetTicketIconName(eTICKETTYPE type)
{
	// The empty entry holds the place of value 4, which has no icon. Without it, value 5 would
	// show the raid's icon instead of the heart.
	return Pick(type, 1,
		{ "Goods_Ticket", "Goods_CampusDungeon", "Goods_Arena", "", "Goods_AcademyHeart", "Goods_AcademyRaid",
			"Goods_AutoBattle" });
}

std::string_view GetSchoolRwdIconName(eSCHOOLRWDTYPE type)
{
	// Values 1 and 2 share one sprite, and it is listed twice because a shorter list would leave 2
	// without a name.
	return Pick(type, 1, { "ico_AcademyCommunityPoint", "ico_AcademyCommunityPoint" });
}

std::string_view GetAttributeOptSlotSprName(eAttributeOptSlot slot)
{
	return Pick(slot, 0,
		{ "ico_greathall_hp", "ico_greathall_atk", "ico_greathall_def", "ico_greathall_crate", "ico_greathall_chmg",
			"ico_greathall_res", "ico_greathall_acc", "ico_greathall_evd" });
}

std::string_view GetDepartmentOptSlotSprName(eDepartmentOptStatsType type)
{
	// Not interchangeable with the list above: this one has no def and no chmg, so number 2 means
	// def there but crate here.
	return Pick(type, 0,
		{ "ico_greathall_hp", "ico_greathall_atk", "ico_greathall_crate", "ico_greathall_res", "ico_greathall_acc",
			"ico_greathall_evd" });
}

std::string_view GetDispositionOptTypeSprName(eDispositionOptSlot slot)
{
	return Pick(slot, 0, { "ico_AtkRoad", "ico_DefRoad", "ico_HpRoad" });
}

std::string_view GetUnitClassTypeSprName(eClassType type)
{
	return Pick(type, 1, { "UnitProperty_1", "UnitProperty_2", "UnitProperty_3" });
}

static std::string DispositionSprite(int disposition, std::string_view format)
{
	// 0 gives the same sprite whatever the format. Any other number is filled in, so 3 becomes
	// "Slot_UnitDisPosition_3_s" in the slot variant.
	return disposition == 0 ? "UnitDisPosition_All" : Format(format, disposition);
}

std::string GetUnitDispositionSprName(int disposition) { return DispositionSprite(disposition, "ico_DisPosition_Off_{0}"); }

std::string GetUnitDispositionSprName_Slot(int disposition)
{
	return DispositionSprite(disposition, "Slot_UnitDisPosition_{0}_s");
}

std::string GetUnitDispositionSprName_ItemSlot(int disposition)
{
	return DispositionSprite(disposition, "Slot_UnitDisPosition_{0}");
}

Color GetHexColor(std::string_view digits)
{
	Color color;
	// The length is tested before parsing, so eight digits give white too, and `color` is used
	// only when the parse succeeded.
	return digits.size() == 6 && Color::TryFromHex(digits, color) ? color : Color{ 1, 1, 1, 1 };
}

// Textures ------------------------------------------------------------------------------------------------------------

/// The name brings its own extension.
static std::string File(std::string_view folder, std::string_view name)
{
	return name.empty() ? std::string() : std::string(folder).append(name);
}

static std::string Png(std::string_view folder, std::string_view name)
{
	// The test is needed although File has the same one, since ".png" would otherwise be added to
	// its empty result.
	return name.empty() ? std::string() : File(folder, name) + ".png";
}

std::string GetLanguageTextureName(const GameInfo& info, std::string_view name)
{
	// The suffix goes at the very end, so the name must come without an extension. An empty name
	// must not turn into a suffix alone, which later steps would take for a picture.
	return name.empty() ? std::string() : Format("{0}_{1}", name, info.Texts.Language());
}

std::string GetLoginRewardTexture(const GameInfo& info, std::string_view name, bool isLanguageTex)
{
	return Png("Icon/LoginReward/", isLanguageTex ? GetLanguageTextureName(info, name) : std::string(name));
}

static std::string StoreBannerName(int product, eBannerResType place)
{
	// The place chooses both the folder and the middle of the name: product 12 at place 0 is
	// "L/BN_Lo_L_12", at place 3 "S/BN_St_S_12".
	return Format(Pick(place, 0, { "L/BN_Lo_L_{0}", "S/BN_Lo_S_{0}", "L/BN_St_L_{0}", "S/BN_St_S_{0}" }), product);
}

static std::string BannerName(const BannerRow& banner, eBannerResType place)
{
	// Lobby banners name their own picture, and their type picks the folder whatever the place.
	// Shop banners ignore BGimg and are named by product and place.
	switch (banner.Type)
	{
	case eBannerType::Lobby_Popup:
		return File("L/", banner.BGimg);
	case eBannerType::Lobby_Rolling:
		return File("S/", banner.BGimg);
	case eBannerType::Store_Normal:
	case eBannerType::Store_StepUp:
	case eBannerType::Store_RankUp:
	case eBannerType::Store_Select:
	case eBannerType::Store_Login:
		return StoreBannerName(banner.StoreID, place);
	}
	// A type not listed above has no name, and the caller turns that into an empty path.
	return {};
}

std::string GetBannerTexture(const GameInfo& info, const BannerRow& banner, eBannerResType place, bool isLanguageTex)
{
	const std::string name = BannerName(banner, place);
	// The language has to come before the extension: product 12 at place 2 in Japanese is
	// "Temp/L/BN_St_L_12_JPN.png".
	return Png("Temp/", isLanguageTex ? GetLanguageTextureName(info, name) : name);
}

std::string GetStoreTexture(std::string_view name) { return Png("Icon/Store/", name); }
// Chapters, lobby themes, items, artifacts and weapons go through File, as their table names
// already end in an extension. Moving one of them to Png would double it.
std::string GetChapterTexture(std::string_view name) { return File("Icon/GameMode/", name); }
std::string GetBackGroundTexture(std::string_view name) { return Png("UI/BackGround/", name); }
// Same folder as the banners, but never with a language suffix.
std::string GetEventTexture(std::string_view name) { return Png("Temp/", name); }
std::string GetLobbyThemaBGTexture(std::string_view name) { return File("Icon/LobbyTheme/", name); }
std::string GetRewardIconTexture(std::string_view name) { return Png("Icon/RewardIcon/", name); }
std::string GetItemIconTexture(std::string_view name) { return File("Icon/Item/", name); }
std::string GetArtifactsIconTexture(std::string_view name) { return File("Icon/Artifacts/", name); }
std::string GetUnitIconTexture(std::string_view name) { return Png("Icon/Char/MainSlot/", name); }
std::string GetUnitPieceIconTexture(std::string_view name) { return Png("Icon/Char/Piece/", name); }
std::string GetUnitSetIconTexture(std::string_view name) { return Png("Icon/Char/Set/", name); }
std::string GetUserFrameTexture(std::string_view name) { return Png("Icon/User/", name); }
std::string GetUnitFullTexture(std::string_view name) { return Png("Icon/Char/Full/", name); }
std::string GetWeaponTexture(std::string_view name) { return File("Icon/Weapon/", name); }
std::string GetSkillIconTexture(std::string_view name) { return Png("Icon/SkillIcon/", name); }
std::string GetBattleUnitIconTexture(std::string_view name) { return Png("Icon/Char/BattleUnit/", name); }
std::string GetPassTexture(std::string_view name) { return Png("Icon/Pass/", name); }
std::string GetMaskingTexture(std::string_view name) { return Png("UI/Mask/", name); }

static int NumberOfBackground(eBattleType type)
{
	// These numbers are part of the file names, so they can't be renumbered without the pictures.
	// 0 means that the mode has none.
	switch (type)
	{
	case eBattleType::QUEST_CAMPAIGN:
	case eBattleType::QUEST_CHAL_CAM:
		return 1;
	case eBattleType::QUEST_DUNGEON:
	case eBattleType::QUEST_CHAL_DUN:
		return 2;
	case eBattleType::QUEST_DISPOSITION:
		return 3;
	case eBattleType::QUEST_ROGUELITE:
		return 4;
	case eBattleType::QUEST_TACTICS_ANALYSIS:
		return 5;
	case eBattleType::QUEST_ARENA_TOWER:
		return 6;
	case eBattleType::QUEST_ARENA_BATTLE:
		return 7;
	case eBattleType::QUEST_SCHOOL_RAID:
		return 8;
	default:
		return 0;
	}
}

std::string GetBattleModeBGTexture(eBattleType type)
{
	const int number = NumberOfBackground(type);
	// D2 pads to two digits, so 3 becomes "BGUnit_BattleMode_03B.png".
	return number == 0 ? std::string() : Format("UI/BackGround/BGUnit_BattleMode_{0:D2}B.png", number);
}

std::string GetStageBGTexture(const StageRow& stage)
{
	const std::string_view place = stage.Icon.View();
	// The stage's own picture wins. Without one the mode decides, and the result can still be
	// empty for a mode without a number.
	return place.empty() ? GetBattleModeBGTexture(stage.Type) : Format("Story/Background/{0}.png", place);
}

std::string GetUnitIconTexture(const UnitRow* unit) { return unit ? GetUnitIconTexture(unit->Icon.View()) : std::string(); }
// Bosses share the folder of the pupils' icons.
std::string GetBossIconTexture(const BossRow* boss) { return boss ? GetUnitIconTexture(boss->Icon.View()) : std::string(); }
std::string GetUnitPortalPieceTexture(const UnitRow* unit)
{
	// The same Icon name exists in several folders; only the folder tells the list, portal and
	// main slot pictures apart.
	return unit ? Png("Icon/Char/ListSlot/", unit->Icon) : std::string();
}
std::string GetUnitPortalSummonResultTexture(const UnitRow* unit)
{
	return unit ? Png("Icon/Char/Portal/", unit->Icon) : std::string();
}

std::string GetAccountBuffIconTexture(const AccountOptionRow* option)
{
	if (!option)
		return {};
	// Only these have a picture for each condition.
	const auto type = EnumFromName<eAccountOptionType>(option->Type);
	const bool hasOwn = type == eAccountOptionType::AOUp_TicketRegen_MaxCnt ||
		type == eAccountOptionType::AOUp_Stage_MultiMaxCnt || type == eAccountOptionType::AOUp_TicketDaily_MaxCnt;
	// With Condition 4, one of the three types above ends in "_4.png", and any other type in
	// "_0.png".
	return Format("Icon/AccountBuffDebuff/{0}_{1}.png", option->Type.View(), hasOwn ? option->Condition : 0);
}
