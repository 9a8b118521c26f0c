/*
 * Fills the equipment card, the question before a change and the notice of a closed slot from the
 * data handed to them. The card and the popups take their data first and draw it afterwards, so
 * their data must be set before they are shown. The card also watches the pointer each frame and
 * can hide itself. The question holds its answers as callbacks: the screen that asked supplies
 * them, and the popup checks the gold before it runs the confirming one.
 */
#include "game/ui/artifact/EquipmentPopups.h"

#include "engine/device/Input.h"
#include "engine/widget/UIEvents.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Goods.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/screens/PupilPictures.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/OptionRows.h"

// The part is passed beside the artifact, so that an empty place can still be drawn for a null
// artifact. The slots here only show something and do not take taps.
static void ShowArtifact(UIItemListSlot& slot, eArtifactType part, const ArtifactRef& artifact)
{
	slot.UpdateSlot_Artifact(0, part, artifact);
	if (artifact)
		slot.SetEquipCharacterIcon(*artifact);
	slot.SetButtonEnable(false);
}

// The card ------------------------------------------------------------------------------------------------------------

void UIEquipmentDetailUnit::Show(const ArtifactRef& artifact, const UnitData* unit)
{
	SetData(artifact, unit);
	SetActive(true);
}

void UIEquipmentDetailUnit::SetData(const ArtifactRef& artifact, const UnitData* unit)
{
	const ArtifactData& core = *artifact;
	ShowArtifact(*kItemListSlot, core.TableData->Parts, artifact);
	kItemListSlot->SetImpossible(unit && IsWrongDisposition(*unit, core));
	kNameLabel->SetText(GetArtifactName(GameInfo::Instance(), *core.TableData));
	kRareUnit->UpdateSlot(core.Grade, 0, true);
	ShowRarity(*kRareSpr, *kRareLabel, static_cast<eRarityType>(core.Rarity));
	// A core without a main option is drawn with a default one, so the row needs no case of its
	// own.
	ShowOption(*kMainOpt, core.MainOpt.value_or(ArtifactOptData()));
	ShowOptions(kSubOpt, core.SubOptList);
	ShowSet(core, unit);
	// With a unit the mark means "worn by this one"; without a unit it means worn by anybody.
	kEquipObj->SetActive(unit ? core.EquipUnitUID == unit->UnitUID : core.EquipUnitUID > 0);
}

void UIEquipmentDetailUnit::ShowSet(const ArtifactData& artifact, const UnitData* unit)
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactsSetRow* set =
		IsModule(artifact.TableData->Parts) ? nullptr : info.GameTable->FindArtifactsSet(artifact.TableData->SetID);
	kSetOptObj->SetActive(set != nullptr);
	if (!set)
		return;
	kSetOptSpr->SetSprite(GetArtifactSetTypeSprName(artifact.SetType));
	constexpr int kMostPieces = 6;
	// At least one piece is required, which keeps the divisions below from dividing by zero.
	const int pieces = unit ? CountSetPiecesWith(info, *unit, artifact) : 0, each = std::max(set->SetReqCnt, 1);
	const int times = pieces / each, next = (pieces + each - 1) / each * each;
	// The goal is the next full multiple, unless it exceeds six pieces. With 2 required and 3
	// there, it shows 3/4. With 4 required and 5 there, the next would be 8, so it shows 4/4. With
	// none there it shows 0/4.
	const int whole = std::max(next > kMostPieces ? times * each : next, each); // an effect counts again with as many more
	kSetOptNameLabel->SetText(Format("{0} ({1}/{2})", Text(set->Name), std::min(pieces, whole), whole));
	kSetOptDescLabel->SetText(info.Texts.GetText_ArtifactsSetDesc(*set) + (times > 1 ? Format(" ×{0}", times) : ""));
}

void UIEquipmentDetailUnit::OnFrame()
{
	const Input& input = GetWorld().Get<Input>();
	// The exchange stands first so that the flag is cleared in the first frame whatever the other
	// tests say.
	if (std::exchange(_isNew, false) || !isHideClick || !input.PointerWentUp())
		return;
	const Object* hit = GetWorld().Get<UIEvents>().ObjectAt(input.PointerPosition());
	// A tap on nothing, on the card or on something inside it leaves the card open.
	if (!hit || hit == &Owner() || hit->IsBelow(Owner()))
		return;
	SetActive(false);
	// The callback is taken out before it runs, so it may set a new one without that being wiped.
	Notify(std::exchange(_onClickHideCallBack, {}));
}

// The confirmation ----------------------------------------------------------------------------------------------------

void UIEquipmentChangePopup::Renewal()
{
	using enum eEquipmentArtifactType;
	kTitleLabel->SetText(_question.title);
	kDescLabel->SetText(_question.description);
	ShowTexture(kPupilTex, _question.unit ? GetPupilPicture(_question.unit->TableData->Icon, ePupilPose::Think) : "");
	kPriceUnit->UpdateSlot(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), _question.gold);
	kCampaignUnit->SetUnit(static_cast<int>(eAccountOptionType::AODn_Equip_UnEquipPrice), 0);
	kNoBtn->SetActive(!_question.destroy);
	kDestroyBtn->SetActive(_question.destroy != nullptr);
	kRemoveSlot->SetActive(_question.type == Remove);
	kChangeObj->SetActive(_question.type != Remove);
	kChangeArrow->SetActive(_question.type == Change);
	kSwapArrow->SetActive(_question.type == Swap);
	// A removal has no new core, so it must return before the lines below read one.
	if (_question.type == Remove)
		return ShowArtifact(*kRemoveSlot, _question.origin->TableData->Parts, _question.origin);
	// The part is taken from the new core, because the place may be empty and the old one null.
	ShowArtifact(*kOriginSlot, _question.change->TableData->Parts, _question.origin);
	ShowArtifact(*kChangeSlot, _question.change->TableData->Parts, _question.change);
}

void UIEquipmentChangePopup::OnClick_YesBtn()
{
	// The popup closes even if the gold turns out not to be enough; then the confirming callback
	// does not run.
	CloseUI();
	if (IsCheckGoods(GameInfo::Instance(), eGOODSTYPE::GOLD, _question.gold, true))
		Notify(std::exchange(_question.confirm, {}));
}

void UIEquipmentChangePopup::OnClick_NoBtn()
{
	// The callback is kept, not taken out, so the player can refuse the second question and press
	// the button again.
	if (_question.destroy)
		Notify(_question.destroy);
	else
		CloseUI();
}

// The notice ----------------------------------------------------------------------------------------------------------

void UIEquipmentNotiPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactsRow& row = *_artifactData->TableData;
	// A result below zero is shown as 0.
	const int evolution = std::max(IsCheckArtifactSlotLock(info, 0, row.Parts), 0);
	kTitleLabel->SetText(Format("{0} {1}", Text(EnumText(row.Disposition)), GetArtifactName(info, row)));
	ShowArtifact(*kItemSlot, row.Parts, _artifactData);
	kDescLabel->SetText(Text("Artifact_Equip_NeedEvo_Hint"));
	kNeedEvoLabel->SetText(Text("Artifact_Equip_NeedEvo", evolution));
	ShowRarity(*kRareSpr, *kRareLabel, static_cast<eRarityType>(_artifactData->Rarity));
}
