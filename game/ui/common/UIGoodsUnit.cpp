/*
 * Draws an amount beside its picture. InitUnit picks the method for a kind of reward; that method
 * looks up the picture, chooses the colour of the number and passes both to Show, which resets
 * what is visible. Items are the exception: they have a texture instead of a sprite, so they call
 * Show without an icon and turn the texture on afterwards. Center is a separate last step, because
 * it measures the text that is already on the label.
 */
#include "game/ui/common/UIGoodsUnit.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/rules/Goods.h"
#include "game/rules/Levels.h"
#include "game/rules/Pictures.h"
#include "game/screens/Widgets.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"

#include <cstdlib>

using enum eTextColor;

static std::string Colored(eTextColor color, int64_t amount)
{
	return FLocalizeString::Instance().GetColoredText(color, ToCount(amount));
}

void UIGoodsUnit::InitUnit(int type, int index, int64_t value, bool bCheck, bool isShowHave)
{
	switch (static_cast<eREWARDTYPE>(type))
	{
	case eREWARDTYPE::GOODS:
		return InitGoodsUnit(index, value, bCheck);
	case eREWARDTYPE::TICKET:
		return InitTicketUnit(index, value, bCheck, true);
	case eREWARDTYPE::ITEM:
		return InitItemUnit(index, static_cast<int>(value), bCheck, isShowHave);
	case eREWARDTYPE::SCHOOL:
		return InitSchoolUnit(index, value, bCheck);
	default:
		return;
	}
}

// Hides the texture each time, so that a unit used again for goods or tickets does not keep the
// picture of an earlier item. An empty icon hides the sprite too.
void UIGoodsUnit::Show(std::string_view icon, const std::string& text)
{
	kIconSpr->SetSprite(icon);
	kTextLabel->SetText(text);
	::SetActive(kIconSpr, !icon.empty());
	::SetActive(kTextLabel, true);
	::SetActive(kIconTexture.Get(), false);
}

void UIGoodsUnit::InitGoodsUnit(int eType, int64_t num, bool bCheck, bool bSale)
{
	const auto type = static_cast<eGOODSTYPE>(eType);
	eTextColor color = bSale ? Text_Green : NONE;
	// This one type is drawn without colour, whatever the caller asked for. For the others a
	// failed check wins over the green of `bSale`.
	if (type == eGOODSTYPE::GOODS)
		color = NONE;
	else if (bCheck && !IsCheckGoods(GameInfo::Instance(), type, std::abs(num), false))
		color = Text_Red;
	Show(GetGoodsIconName(type), Colored(color, num));
}

void UIGoodsUnit::InitTicketUnit(int eType, int64_t num, bool bCheck, bool showMax)
{
	const GameInfo& info = GameInfo::Instance();
	const auto type = static_cast<eTICKETTYPE>(eType);
	const int64_t most = GetMaxTicket(info, type);
	// Without a check, green means that the tickets have reached their maximum. With one, the
	// colour tells instead whether the player has enough.
	eTextColor color = num >= most ? Text_Green : NONE;
	if (bCheck)
		color = IsCheckTicket(info, type, num, false) ? Text_Green : Text_Red;
	const std::string text = Colored(color, num);
	// The coloured amount goes into the format as its first part, so the maximum behind it keeps
	// the normal colour.
	Show(GetTicketIconName(type), showMax ? Text("Common_Count", text, ToCount(most)) : text);
}

void UIGoodsUnit::InitItemUnit(int itemTableID, int num, bool bCheck, bool bShowHave)
{
	const GameInfo& info = GameInfo::Instance();
	const ItemTbLRow* row = info.GameTable->FindItemTbL(itemTableID);
	if (!row)
		return;
	// Red depends on the needed number, also when the label shows what the player has.
	const bool isShort = bCheck && !IsCheckItem(info, itemTableID, num, false);
	const int64_t shown = bShowHave ? GetHaveCount(info, eREWARDTYPE::ITEM, itemTableID) : num;
	const std::string text = Colored(isShort ? Text_Red : NONE, shown);
	// Show turns the texture off, so it has to come before the texture is set and turned on below.
	Show({}, bShowHave ? Text("Common_Count", text, ToCount(num)) : text);
	if (!kIconTexture)
		return;
	kIconTexture->SetTexture(
		ResourceMgr::Instance().LoadAsset<Texture>(GetItemIconTexture(row->Icon), Application::Instance().ResType()));
	::SetActive(kIconTexture.Get(), true);
}

void UIGoodsUnit::InitSchoolUnit(int eType, int64_t num, bool bCheck, bool bSale)
{
	const auto type = static_cast<eSCHOOLRWDTYPE>(eType);
	const GameInfo& info = GameInfo::Instance();
	// IsJoin is asked before SchoolData is read, so a player without a school never gets the red
	// colour here.
	const bool isShort =
		bCheck && type == eSCHOOLRWDTYPE::SCHOOL_GOODS && info.UserData.IsJoin() && info.SchoolData->ManagementGoods < num;
	Show(GetSchoolRwdIconName(type), Colored(isShort ? Text_Red : bSale ? Text_Green : NONE, num));
}

void UIGoodsUnit::InitTicketUseUnit(int eType, int needCnt, bool isMultiple)
{
	Show(GetTicketIconName(static_cast<eTICKETTYPE>(eType)), (isMultiple ? "x" : "") + ToCount(needCnt));
}

void UIGoodsUnit::Center()
{
	// The label can be wider than its text, so the right edge is the label's left edge plus the
	// printed width. With an icon 40 wide at -40 and a label 100 wide at 30 that prints 50, the
	// edges are -60 and 30, and the unit moves to 15.
	const float left = kIconSpr->Owner().LocalPosition().x - kIconSpr->Size().x / 2;
	const float right = kTextLabel->Owner().LocalPosition().x - kTextLabel->Size().x / 2 + kTextLabel->PrintedSize().x;
	Vec3 place = Owner().LocalPosition();
	place.x = -(left + right) / 2;
	Owner().SetLocalPosition(place);
}
