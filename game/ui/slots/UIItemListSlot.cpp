/*
 * Draws any reward or owned thing into one reusable slot. A typical fill empties the slot with
 * Init, stores the reward in _rewardData, lets Draw choose the pictures by reward type and then
 * sets the count. The special fills either adjust the counter after such a fill or skip Draw and
 * set the pictures themselves. A tap goes to the owner's callback if there is one, or else
 * explains the stored reward. Since Init clears callbacks, marks and counter, anything extra must
 * be set after the fill.
 */
#include "game/ui/slots/UIItemListSlot.h"

#include "game/base/Formats.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnLock.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/RewardInfo.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UICharListSlot.h"

static constexpr int kWholeSlot = 90; // portraits and frames reach to the rim

static const GameTable& Tables() { return *GameInfo::Instance().GameTable; }
// Accepts both enums and plain numbers, because some callers hold the rarity as an int.
// "Itemfrm_{0}" with rarity 3 gives "Itemfrm_3".
static std::string ByRarity(std::string_view format, auto rarity) { return Format(format, static_cast<int>(rarity)); }

/// The player's own, behind a frame: alone, a frame looks like an empty slot.
static void ShowFace(const Component& slot, bool isShown) { slot.Owner().FindBelow("Face")->SetActive(isShown); }

void UIItemListSlot::SetCallBack(Callback callback) { _callback = std::move(callback); }

// Artifact is not reset here: UpdateSlot_Artifact sets it before the slot is emptied.
void UIItemListSlot::Init()
{
	Index = 0;
	_callback = nullptr;
	_onHeld = nullptr;
	_rewardData.reset();
	_btnEnable = true;
	Hide(kIconTex, kIconSpr, kFrmSpr, kBGSpr, kCharBGSpr, kRareUnit, kLvBG, kLvLabel, kTypeSpr, kDispositionSpr, kSkillIconBG,
		kSkillIconTex, kWeaponUnitIconTex, kCoreTypeSpr, kEquipUnitIconTex, kDisSpr, kSelSpr, kWarningObj, kImpossibleObj,
		kNewSpr, kLockSpr, kNotHaveObj, kNumberObj);
	kIconSpr->SetColor({}); // an empty socket tints it
	ShowFace(*this, false);
	// Also clears the old text and moves the stars back to their place without a count.
	SetCounter(false);
}

// Fills ---------------------------------------------------------------------------------------------------------------

void UIItemListSlot::UpdateSlot(int index, eREWARDTYPE type, int rewardIndex, int value, int64_t uid)
{
	Init();
	Index = index;
	// Stored before drawing, so a tap can explain the reward even if Draw finds no row for it.
	_rewardData = RewardData(uid, type, rewardIndex, value, false);
	if (!Draw(*_rewardData))
		return;
	// An empty string means that this reward shows no count, so the counter stays hidden.
	const std::string count = GetRewardCntStrByType(GameInfo::Instance(), type, rewardIndex, value);
	SetCounter(!count.empty(), count);
}

void UIItemListSlot::UpdateSlot_RandomTable(int index, const RandomRow& row)
{
	UpdateSlot(index, row.ProductType, row.ProductIndex, row.ProductValue);
}

void UIItemListSlot::UpdateSlot_MaterialItem(int index, const MaterialSlotData& data)
{
	// The owned amount takes the place of the reward's value and so feeds the count.
	UpdateSlot(index, data.Type, data.TID, data.HaveCount, data.UID);
}

void UIItemListSlot::UpdateSlot_RewardInfo(int index, const RewardInfoData& line, bool isShowRate)
{
	UpdateSlot(index, static_cast<eREWARDTYPE>(line.Type), line.Index, line.Value);
	// The rate wins over the range. With equal limits neither applies, and the count that
	// UpdateSlot made from Value remains.
	if (isShowRate)
		SetCounter(true, ToPercent(line.RateValue));
	else if (line.MinValue != line.MaxValue)
		SetCounter(true, Format("{0}~{1}", ToCount(line.MinValue), ToCount(line.MaxValue)));
}

void UIItemListSlot::UpdateSlot_NeedCount(int itemTableID, int needCount)
{
	const GameInfo& info = GameInfo::Instance();
	// The value of 0 does not matter, because the counter is overwritten below.
	UpdateSlot(0, eREWARDTYPE::ITEM, itemTableID, 0);
	const int64_t owned = GetHaveCount(info, eREWARDTYPE::ITEM, itemTableID);
	// The last argument marks a shortage: owning 4 of 5 is short, owning exactly 5 is not.
	SetCounter(true, GetCurrentMaxString(info, owned, needCount, owned < needCount));
}

void UIItemListSlot::UpdateSlot_FixSprite(eSpriteIcon type, std::string_view countText, int expRarity)
{
	struct Look
	{
		const char *sprite, *words;
	};
	static constexpr Look kUser{ "Goods_UserExp", "Repeat_UserExp" }, kUnit{ "Goods_CharExp", "Reward_UnitExp" },
		kGold{ "Goods_Gold", "GOODSTYPE_GOLD" };
	// Indexed by the value of eSpriteIcon, so the order must match that enum. Values 1 and 3 both
	// show unit experience; a value past the end makes at() throw.
	static constexpr std::array kLooks = { kUser, kUnit, kGold, kUnit };
	const Look& look = kLooks.at(static_cast<size_t>(type));
	Init();
	ShowSprite(kBGSpr, ByRarity("Itemfrm_{0}", expRarity));
	ShowSprite(kIconSpr, look.sprite);
	SetCounter(true, countText);
	// Set after Init, which would clear it. There is no _rewardData here, so without this callback
	// a tap would do nothing. The lambda may keep a reference to look, since the array is static.
	SetCallBack([&look](UIItemListSlot&) { ShowToast(Text(look.words)); });
}

void UIItemListSlot::UpdateSlot_RewardBox(eREWARDTYPE type, int rewardIndex, int value, int rarity, std::string_view iconName)
{
	// For types that are not boxes, rarity and iconName are ignored and the usual fill picks the
	// look.
	if (!IsRewardBoxType(type))
		return UpdateSlot(0, type, rewardIndex, value);
	Init();
	_rewardData = RewardData(type, rewardIndex, value);
	DrawRewardIcon(iconName, rarity);
	SetCounter(true, ToCount(value));
}

void UIItemListSlot::UpdateSlot_Artifact(int index, eArtifactType part, ArtifactRef data)
{
	Artifact = data;
	// An artifact without a positive UID is drawn as an empty socket, like null. Otherwise
	// DrawArtifact looks it up again by UID and replaces Artifact with what it finds.
	if (data && data->ArtifactUID > 0)
		return UpdateSlot(index, eREWARDTYPE::ARTIFACT, data->TableID, 0, data->ArtifactUID);
	Init();
	DrawSocket(GetArtifactDefaultSprName(part), part);
}

// Drawing -------------------------------------------------------------------------------------------------------------

bool UIItemListSlot::Draw(const RewardData& reward)
{
	using enum eREWARDTYPE;
	// Its meaning depends on the type: an enum value for goods, tickets and school rewards, a
	// table id for most of the others.
	const int id = reward.Index;
	switch (reward.Type)
	{
	case GOODS:
		DrawPlain(GetGoodsIconName(static_cast<eGOODSTYPE>(id)));
		break;
	case TICKET:
		DrawPlain(GetTicketIconName(static_cast<eTICKETTYPE>(id)));
		break;
	case SCHOOL:
		DrawPlain(GetSchoolRwdIconName(static_cast<eSCHOOLRWDTYPE>(id)));
		break;
	case ITEM:
	{
		const ItemTbLRow* item = Tables().FindItemTbL(id);
		// The one case that returns false, which keeps UpdateSlot from setting a count. The other
		// types keep theirs even if their row is missing and nothing is drawn.
		if (!item)
			return false;
		ShowSprite(kBGSpr, ByRarity("Itemfrm_{0}", item->Rarity));
		ShowIcon(GetItemIconTexture(item->Icon));
		break;
	}
	case RANDOM:
		DrawRewardIcon(Format("RandomReward_{0}", GetCustomeBoxIconId(id)));
		break;
	case PACKAGE:
		DrawRewardIcon(Format("PackageReward_{0}", GetCustomeBoxIconId(id)));
		break;
	case SELECT:
		DrawRewardIcon(Format("SelectReward_{0}", GetCustomeBoxIconId(id)));
		break;
	case MONTHLY:
	{
		const MonthlyRow* monthly = Tables().FindMonthly(id);
		// Only a row with ApplyDay 0 uses the default picture. A missing row falls through to the
		// name made from the id: 7 gives "Monthly_Icon_7".
		DrawRewardIcon(monthly && monthly->ApplyDay == 0 ? "Monthly_Icon_Default" : Format("Monthly_Icon_{0}", id));
		break;
	}
	case GRLLOGIN:
		DrawRewardIcon("GRL_Login_Icon");
		break;
	case C_RELATIONOPTION:
		DrawRewardIcon("Relation_Option_Icon");
		break;
	case UNIT:
		DrawUnit(reward);
		break;
	case UNITFRAGMENT:
		DrawPiece(id);
		break;
	case ARTIFACT:
		DrawArtifact(reward);
		break;
	case ARTIFACTCREATE:
		DrawArtifactCreate(id);
		break;
	case UNITWEAPON:
		DrawWeapon(id);
		break;
	case ACCOUNTOPTION:
		ShowIcon(GetAccountBuffIconTexture(Tables().FindAccountOption(id)), 84);
		break;
	case USERMARK:
		ShowSprite(kBGSpr, "UserMarkBg");
		// The row must match both the group and the id; without one, only the background shows.
		if (const auto* mark =
				Tables().FindUserMark([id](const UserMarkRow& row) { return row.GroupID == USERMARK && row.ID == id; }))
		{
			ShowFace(*this, true);
			ShowIcon(GetUserFrameTexture(mark->Image), 96);
		}
		break;
	case EMOTICON:
		if (const auto* emoticon = GameInfo::Instance().GameClientTable->FindSchoolChatEmoticon(id))
			ShowIcon("Icon/Emoticon/" + emoticon->Icon.Str(), kWholeSlot);
		break;
	default: // passes, resets and the like have no icon
		break;
	}
	return true;
}

void UIItemListSlot::DrawPlain(std::string_view sprite)
{
	ShowSprite(kBGSpr, "Itemfrm_0");
	ShowSprite(kIconSpr, sprite);
}

void UIItemListSlot::DrawRewardIcon(std::string_view name, int rarity)
{
	ShowSprite(kBGSpr, ByRarity("Itemfrm_{0}", rarity));
	ShowIcon(GetRewardIconTexture(name));
}

void UIItemListSlot::DrawUnit(const RewardData& reward)
{
	const UnitRef owned = GameInfo::Instance().GetUnitData(reward.UID);
	// An owned unit supplies its own row, and Index is used only if the UID finds nobody. In that
	// case the stars come from the table rarity, with no evolution, and level 0 hides the level
	// badge.
	const UnitRow* row = owned ? owned->TableData : Tables().FindUnit(reward.Index);
	if (!row)
		return;
	ShowStars(owned ? owned->Grade : static_cast<int>(row->Rarity), owned ? owned->Evolution : 0);
	ShowLevel(owned ? owned->Level : 0);
	ShowIcon(GetUnitIconTexture(row), kWholeSlot);
	ShowSprite(kFrmSpr, ByRarity("Charfrm_{0}", row->Rarity));
	ShowSprite(kCharBGSpr, GetUnitBackSprName(row->Rarity));
	ShowSprite(kTypeSpr, GetUnitAttributeTypeSprName_Slot(static_cast<int>(row->AttributeType)));
	ShowSprite(kDispositionSpr, GetUnitDispositionSprName_ItemSlot(static_cast<int>(row->Disposition)));
}

void UIItemListSlot::DrawPiece(int pieceId)
{
	const PortalFragmentRow* piece = Tables().FindPortalFragment(pieceId);
	// Two steps: the piece names its target unit, and that unit supplies both rarity and picture.
	// If either row is missing, nothing is drawn.
	const UnitRow* unit = piece ? Tables().FindUnit(piece->TargetUnitID) : nullptr;
	if (!unit)
		return;
	ShowSprite(kCharBGSpr, "CharPiecefrm_BG_1");
	ShowSprite(kFrmSpr, ByRarity("CharPiecefrm_{0}", unit->Rarity));
	ShowIcon(GetUnitPieceIconTexture(unit->Icon), 80);
}

void UIItemListSlot::DrawArtifact(const RewardData& reward)
{
	Artifact = GameInfo::Instance().GetArtifactData(reward.UID);
	// As with units, the owned artifact wins over the table id, and its own rarity, grade and
	// level are shown.
	const ArtifactsRow* row = Artifact ? Artifact->TableData : Tables().FindArtifacts(reward.Index);
	if (!row)
		return;
	// The value of one that nobody owns yet holds its rarity and grade, four bits each.
	const int rarity = Artifact ? Artifact->Rarity : reward.Value & 15;
	// The shift binds tighter than the mask. A value of 83 is 5 * 16 + 3, so 83 >> 4 & 15 gives
	// grade 5 and 83 & 15 gives rarity 3.
	ShowStars(Artifact ? Artifact->Grade : reward.Value >> 4 & 15, 0);
	ShowLevel(Artifact ? Artifact->Level : 0);
	// Relies on the order of eArtifactType: parts after Boots count as accessories. These show
	// their disposition in the corner mark, while the other parts show their set.
	const bool isAccessory = row->Parts > eArtifactType::Boots;
	if (isAccessory && row->Disposition != eUnitDispositionType::NONE)
		ShowSprite(kCoreTypeSpr, GetUnitDispositionSprName_ItemSlot(static_cast<int>(row->Disposition)));
	else if (!isAccessory && row->SetID > 0)
		ShowSprite(kCoreTypeSpr, GetArtifactSetTypeSprName(static_cast<eArtifactSetType>(row->SetID)));
	ShowSprite(kBGSpr, "frm_Unit_CoreSlot");
	// Keeps the frame number within the rarities from 1 up to boss. A reward value of 0 unpacks to
	// rarity 0 and still gets "Charfrm_1".
	ShowSprite(kFrmSpr, ByRarity("Charfrm_{0}", std::clamp(rarity, 1, static_cast<int>(eRarityType::Rarity_Boss))));
	ShowIcon(GetArtifactsIconTexture(row->Icon));
}

void UIItemListSlot::DrawArtifactCreate(int productId)
{
	const ArtifactsCreateRow* row = Tables().FindArtifactsCreate(productId);
	if (!row)
		return;
	ShowSprite(kFrmSpr, "Itemfrm_SmithyRandom");
	ShowIcon(GetArtifactsIconTexture(row->Icon));
	// CondiValue is read according to CondiType, as a disposition or as a set. Any other condition
	// leaves the mark hidden, as Init left it.
	if (row->CondiType == eArtifactsCondiType::Tribe)
		ShowSprite(kCoreTypeSpr, GetUnitDispositionSprName_ItemSlot(row->CondiValue));
	else if (row->CondiType == eArtifactsCondiType::SetID)
		ShowSprite(kCoreTypeSpr, GetArtifactSetTypeSprName(static_cast<eArtifactSetType>(row->CondiValue)));
}

void UIItemListSlot::DrawWeapon(int weaponId)
{
	// An id below 1 means that no weapon is equipped and shows the empty weapon socket. A positive
	// id without a row draws nothing.
	if (weaponId < 1)
		return DrawSocket("ico_Equipment_Weapon", eArtifactType::NONE);
	const UnitWeaponRow* row = Tables().FindUnitWeapon(weaponId);
	if (!row)
		return;
	ShowSprite(kBGSpr, "frm_Unit_WeaponSlotBG");
	ShowSprite(kFrmSpr, ByRarity("Charfrm_{0}", row->Rarity));
	ShowIcon(GetWeaponTexture(row->Icon), 84);
	// The skill picture and its background appear together, only if the weapon's skill has a row.
	if (const UnitSkillRow* skill = Tables().FindUnitSkill(row->SkillID))
	{
		ShowTexture(kSkillIconTex, GetSkillIconTexture(skill->Icon));
		::SetActive(kSkillIconBG, true);
	}
	if (const UnitRow* unit = Tables().FindUnit(row->UnitID))
		ShowTexture(kWeaponUnitIconTex, GetUnitSetIconTexture(unit->Icon));
}

void UIItemListSlot::DrawSocket(std::string_view sprite, eArtifactType part)
{
	ShowSprite(kBGSpr, "frm_Unit_EquipmentSlot");
	ShowSprite(kIconSpr, sprite);
	// The tint stays on the sprite until Init resets it, so an ordinary icon drawn later is not
	// coloured.
	kIconSpr->SetColor(GetArtifactDefaultSprColor(part));
}

void UIItemListSlot::ShowIcon(std::string_view address, int size)
{
	ShowTexture(kIconTex, address);
	// Set on each call, because the slot is reused for pictures of different sizes.
	kIconTex->SetSize(size, size);
}

void UIItemListSlot::ShowStars(int grade, int evolution)
{
	kRareUnit->SetActive(true);
	kRareUnit->UpdateSlot_Small(grade, evolution, false);
}

void UIItemListSlot::ShowLevel(int level)
{
	::SetActive(kLvBG, level > 0);
	// Level 0 or less hides the badge and blanks the text, so no old level remains.
	ShowText(kLvLabel, level > 0 ? std::to_string(level) : "");
}

// Marks and taps ------------------------------------------------------------------------------------------------------

void UIItemListSlot::SetCounter(bool isActive, std::string_view text)
{
	// The text is replaced even when the counter is being hidden, so a stale count cannot
	// reappear.
	kCountLabel->SetText(text);
	::SetActive(kCountBG, isActive);
	::SetActive(kCountLabel, isActive);
	// The stars make room for a count, such as a unit's drop rate.
	kRareUnit->Owner().SetLocalPosition({ 0, isActive ? -17 : -35, 0 });
}

void UIItemListSlot::SetNumber(bool isActive, int num)
{
	kNumberObj->SetActive(isActive);
	kNumberLabel->SetText(Format("{0:D2}", num));
}

void UIItemListSlot::SetEquipCharacterIcon(const ArtifactData& data)
{
	// A wearer UID of 0 means that nobody wears it. The picture is then left as it was, hidden
	// after a fill.
	const UnitRef wearer = data.EquipUnitUID > 0 ? GameInfo::Instance().GetUnitData(data.EquipUnitUID) : nullptr;
	if (wearer && wearer->TableData)
		ShowTexture(kEquipUnitIconTex, GetUnitSetIconTexture(wearer->TableData->Icon));
}

void UIItemListSlot::SetPressCallBack(Callback callback)
{
	// An empty callback removes the hold action instead of wrapping a function that cannot be
	// called.
	_onHeld = nullptr;
	if (callback)
		_onHeld = [this, callback] { callback(*this); };
}

void UIItemListSlot::OnClick_ItemSlot()
{
	// SetButtonEnable(false) blocks both outcomes, the owner's callback and the popup.
	if (_btnEnable && _callback)
		Notify(_callback, *this);
	else if (_btnEnable)
		OpenItemInfoPopup();
}

void UIItemListSlot::OpenItemInfoPopup()
{
	const GameInfo& info = GameInfo::Instance();
	// Empty sockets and fixed sprites store no reward, so there is nothing to explain for them.
	if (_rewardData && !IsTutorial(info))
		ShowRewardInfo(*_rewardData);
}
