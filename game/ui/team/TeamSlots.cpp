/*
 * Fills small rows from what the caller hands in: each UpdateSlot sets sprites, texts and
 * visibility anew. The weekday mark also compares with what it showed before, to decide on its
 * animation. The dragged card has state of its own: Lift notes its home and raises it, the drag
 * moves it, and a second Lift puts it back before the drop callback runs.
 */
#include "game/ui/team/TeamSlots.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Pictures.h"
#include "game/screens/UIEffects.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr int kAboveOthers = 100;

void DeckPlace::Lift(bool isLifted)
{
	// The end of a drag and a deactivation both lower the card, so a repeated call must do
	// nothing: lowering twice would take another 100 off every depth.
	if (std::exchange(_isLifted, isLifted) == isLifted)
		return;
	for (Widget* widget : Owner().FindAllInTree<Widget>(true))
		widget->SetDepth(widget->Depth() + (isLifted ? kAboveOthers : -kAboveOthers));
	if (isLifted)
		_home = Owner().LocalPosition();
	else
		Owner().SetLocalPosition(_home);
}

void DeckPlace::OnDragStart(const UITouch& touch)
{
	// Comes first, since it stores _home, from which the grip is measured.
	Lift(true);
	_grip = Vec2(_home) - GetWorld().Get<UIEvents>().PointOn(*Owner().Parent(), touch.start);
}

void DeckPlace::OnDrag(const UITouch& touch)
{
	// With the home at x 200 and the first touch at 180 the grip is 20, so a finger at 250 puts
	// the card at 270.
	const Vec2 place = GetWorld().Get<UIEvents>().PointOn(*Owner().Parent(), touch.position) + _grip;
	Owner().SetLocalPosition({ place, _home.z });
}

void DeckPlace::OnDragEnd(const UITouch& touch)
{
	Lift(false);
	if (const auto drop = _drop) // it is replaced meanwhile
		drop(touch.position);
}

void UIBattleDetailMissionSlot::UpdateSlot(bool cleared, std::string_view text)
{
	kSprite->SetSprite(cleared ? "ico_BattleMapStar" : "ico_BattleMapStar_Bg");
	kLabel->SetText(text);
}

void UIBattleLimitListSlot::UpdateSlot(const ChallengeMissionRow* restriction)
{
	kLimitLabel->SetText(restriction ? FLocalizeString::Instance().GetText_SkillDesc(restriction->Desc, kLimitLabel->GetColor())
									 : Text("Tower_NoneRestrictionsOption"));
	::SetActive(kOnSpr, restriction != nullptr);
	kBgSpr->SetColor(GetHexColor(restriction ? "FF9065" : "808384"));
}

void UIBattleDetailDispositionSlot::UpdateSlot(int disposition, const Color& color, bool playParticles)
{
	const std::string sprite = GetUnitDispositionSprName(disposition);
	// Must be read before the sprite is set below. A redraw with the same weekday still shining
	// then does not start the tween again.
	const bool isNew = !kTweenObj->IsActive() || kSprite->SpriteName() != sprite;
	SetActive(true);
	if (playParticles && isNew)
		TweenerPlay(*kTweenObj);
	else if (!playParticles)
		kTweenObj->SetActive(false); // the portrait shows the weekday as well
	kSprite->SetSprite(sprite);
	kSprite->SetColor(color);
	kParticle->SetColor(color);
	::SetActive(kParticle, playParticles);
}

void UIBattleDetailRelationSkillSlot::UpdateSlot(const std::vector<int>& unitIds)
{
	const GameInfo& info = GameInfo::Instance();
	SetActive(!unitIds.empty());
	for (size_t i = 0; i < kCharList.size(); i++)
	{
		// Ids beyond the number of faces are dropped. An unknown id hides its own face, and the
		// later ones do not move up.
		const UnitRow* unit = i < unitIds.size() ? info.GameTable->FindUnit(unitIds[i]) : nullptr;
		kCharList[i]->SetActive(unit != nullptr);
		if (!unit)
			continue;
		ShowTexture(kCharTexList[i], GetUnitIconTexture(unit));
		kFrameList[i]->SetColor(ClampedValueAt(info.GameConfig.UnitRarityTypeColor, static_cast<int>(unit->Rarity) - 1));
	}
}

void UIUnitTypeEffListSlot::UpdateSlot(int type)
{
	// Types count from 1: type 3 lights entry 2. Type 0 hides the row and lights nothing.
	SetActive(type >= 1 && type <= std::ssize(kEffList));
	for (int i = 0; i < std::ssize(kEffList); i++)
		kEffList[static_cast<size_t>(i)]->SetActive(i + 1 == type);
}

void UIUnitTypeEffUnit::Show(const std::vector<int>& types)
{
	SetActive(true);
	FillRows(kEffList, types.size(), [&](UIUnitTypeEffListSlot& row, size_t i) { row.UpdateSlot(types[i]); });
	kGrid->Reposition();
}
