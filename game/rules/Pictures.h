/// Pictures and colours by which the player knows things: names of sprites in the atlases, and addresses of textures.
///
/// Nothing is loaded here. Names that are empty have no picture.
#pragma once

#include "engine/core/Math.h"
#include "schema/ItemEnums.h"
#include "schema/SchoolEnums.h"
#include "schema/StageEnums.h"
#include "schema/UnitEnums.h"

#include <string>
#include <string_view>

class GameInfo;
struct AccountOptionRow;
struct BannerRow;
struct BossRow;
struct StageRow;
struct UnitRow;

// Sprites -------------------------------------------------------------------------------------------------------------

std::string_view GetGoodsIconName(eGOODSTYPE type);
std::string_view GetTicketIconName(eTICKETTYPE type);
std::string_view GetSchoolRwdIconName(eSCHOOLRWDTYPE type);
std::string_view GetAttributeOptSlotSprName(eAttributeOptSlot slot);
std::string_view GetDepartmentOptSlotSprName(eDepartmentOptStatsType type);
std::string_view GetDispositionOptTypeSprName(eDispositionOptSlot slot);
std::string_view GetUnitClassTypeSprName(eClassType type);

inline std::string GetUnitAttributeTypeSprName(int element) { return "UnitType_" + std::to_string(element); }
inline std::string GetUnitAttributeTypeSprName2(int element) { return "UnitType2_" + std::to_string(element); }
inline std::string GetAttributeTypeSprName_Large(int element) { return "ico_UnitTypeLarge_" + std::to_string(element) + "Sel"; }
inline std::string GetAttributeGaugeSprName(int element) { return "gauge_GreatHallStatusType" + std::to_string(element); }
inline std::string GetUnitAttributeTypeSprName_Slot(int element) { return "Slot_UnitType_" + std::to_string(element); }
inline std::string GetBookUnitClassTypeSprName(int classType) { return "BookUnitProperty_" + std::to_string(classType); }
// Weekdays; 0 stands for all of them
std::string GetUnitDispositionSprName(int disposition);
std::string GetUnitDispositionSprName_Slot(int disposition);
std::string GetUnitDispositionSprName_ItemSlot(int disposition);
inline std::string GetIcoDispositionSprName(int disposition) { return "ico_DisPosition_" + std::to_string(disposition); }

/// "F7C091", always opaque. White for anything else.
Color GetHexColor(std::string_view digits);

// Textures ------------------------------------------------------------------------------------------------------------

/// Some pictures hold words, and there is one for each language: "Spring" is "Spring_JPN" in Japanese.
std::string GetLanguageTextureName(const GameInfo& info, std::string_view name);
std::string GetLoginRewardTexture(const GameInfo& info, std::string_view name, bool isLanguageTex);
/// Where the picture stands decides which one a shop's banner shows.
std::string GetBannerTexture(const GameInfo& info, const BannerRow& banner, eBannerResType place, bool isLanguageTex);

std::string GetStoreTexture(std::string_view name);
std::string GetChapterTexture(std::string_view name);
std::string GetBackGroundTexture(std::string_view name);
std::string GetEventTexture(std::string_view name);
std::string GetLobbyThemaBGTexture(std::string_view name);
std::string GetRewardIconTexture(std::string_view name);
std::string GetItemIconTexture(std::string_view name);
std::string GetArtifactsIconTexture(std::string_view name);
std::string GetUnitIconTexture(std::string_view name);
std::string GetUnitPieceIconTexture(std::string_view name);
std::string GetUnitSetIconTexture(std::string_view name);
std::string GetUserFrameTexture(std::string_view name);
std::string GetUnitFullTexture(std::string_view name);
std::string GetWeaponTexture(std::string_view name);
std::string GetSkillIconTexture(std::string_view name);
std::string GetBattleUnitIconTexture(std::string_view name);
std::string GetPassTexture(std::string_view name);
std::string GetMaskingTexture(std::string_view name);
std::string GetBattleModeBGTexture(eBattleType type);
/// Behind the pages of a stage: its own place, or the picture of its mode.
std::string GetStageBGTexture(const StageRow& stage);

// Of a row; none has no picture
std::string GetUnitIconTexture(const UnitRow* unit);
std::string GetBossIconTexture(const BossRow* boss);
std::string GetUnitPortalPieceTexture(const UnitRow* unit);
std::string GetUnitPortalSummonResultTexture(const UnitRow* unit);
std::string GetAccountBuffIconTexture(const AccountOptionRow* option);
