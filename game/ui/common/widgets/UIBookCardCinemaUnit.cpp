/*
 * Draws a portrait from layers made in code, and swaps, fades, tints and moves them. An Init call
 * comes first, for Build creates the layers; until then Find gives null and Change alters nothing.
 * A new picture passes through Change, which records its name, may copy the old picture to
 * `destination`, and fills `source`. CrossFade then tweens the two layers in opposite directions.
 * An empty `imgName` leads to the texture layers in each of these steps, any other to the sprite
 * layers.
 */
#include "game/ui/common/widgets/UIBookCardCinemaUnit.h"

#include "engine/core/Text.h"
#include "engine/widget/WidgetTweens.h"
#include "game/services/ResourceMgr.h"

static constexpr float kStageStep = 256;
static constexpr int kDefaultDepth = 2;
static constexpr Color kOpaque{ 1, 1, 1, 1 }, kClear{ 1, 1, 1, 0 };

static std::string WithoutSpaces(std::string_view path) { return Replace(path, " ", ""); }

static std::string FileNameOf(std::string_view path)
{
	// Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole name stays.
	// "Full/101_akane" gives "101_akane".
	const std::string plain = WithoutSpaces(path);
	return plain.substr(plain.rfind('/') + 1);
}

// The enum's number counts steps from the parent's origin: 2 lies at x = 512.
static Vec3 PlaceOf(eBookUnitPos pos) { return { static_cast<float>(pos) * kStageStep, 0, 0 }; }

static UIBookCardCinemaUnit& AddCard(const std::string& name, Object& parent)
{
	return parent.AddChild(name).Add<UIBookCardCinemaUnit>();
}

UIBookCardCinemaUnit& CreateBookCardUnit(const std::string& name, std::string_view texPath, Object& parent, int depth)
{
	UIBookCardCinemaUnit& card = AddCard(name, parent);
	card.InitBookUnit(texPath, depth, eBookUnitTex::BODY);
	return card;
}

UIBookCardCinemaUnit& CreateBookCardUnitWithSprite(const std::string& name, std::string_view imgName, Object& parent)
{
	UIBookCardCinemaUnit& card = AddCard(name, parent);
	card.InitBookSpirteUnit(imgName, kDefaultDepth);
	return card;
}

void UIBookCardCinemaUnit::Build(Parts& parts, const char* kind, int depth)
{
	// Texture and sprite layers share this object, so scaling or hiding it reaches both.
	if (!_unitObj)
		_unitObj = Owner().AddChild(Owner().Name());
	for (size_t i = 0; i < parts.size(); i++)
	{
		const auto addLayer = [&](int number) -> Picture& {
			Picture& layer = _unitObj->AddChild(Format("{0}{1}_{2}", i == 0 ? "Body" : "Face", kind, number)).Add<Picture>();
			// The face lies one depth above the body: at depth 2 the body gets 2 and the face 3.
			layer.SetDepth(depth + static_cast<int>(i));
			layer.SetEnabled(false);
			return layer;
		};
		parts[i].source = addLayer(0);
		parts[i].destination = addLayer(1);
	}
}

void UIBookCardCinemaUnit::InitBookUnit(std::string_view filePath, int depth, eBookUnitTex target)
{
	Build(_textures, "Tex", depth);
	ChangeUnitTexture(filePath, target);
}

void UIBookCardCinemaUnit::InitBookSpirteUnit(std::string_view imgName, int depth)
{
	Build(_sprites, "Sp", depth);
	ChangeUnitSprite(imgName, eBookUnitTex::BODY);
}

// Pictures -----------------------------------------------------------------------------------------------------------

UIBookCardCinemaUnit::Part* UIBookCardCinemaUnit::Find(Parts& parts, eBookUnitTex target)
{
	const auto place = static_cast<size_t>(target);
	// A target past body and face fails the range check, and a kind that was not built has no
	// source.
	return place < parts.size() && parts[place].source ? &parts[place] : nullptr;
}

Picture* UIBookCardCinemaUnit::Source(Parts& parts, eBookUnitTex target)
{
	const Part* part = Find(parts, target);
	return part ? part->source.Get() : nullptr;
}

TexturePtr UIBookCardCinemaUnit::AddTexture(std::string_view filePath, eBookUnitTex target)
{
	// The key leaves out the folder, so a bare file name finds what a full path loaded before for
	// the same part. A bare name loads nothing itself.
	const auto [entry, isNew] = _cache.try_emplace({ target == eBookUnitTex::FACE, FileNameOf(filePath) });
	if (isNew && filePath.find('/') != std::string_view::npos)
		entry->second = ResourceMgr::Instance().LoadAsset<Texture>(WithoutSpaces(filePath) + ".png", eResourceLoadType::Lobby);
	return entry->second;
}

bool UIBookCardCinemaUnit::Change(std::string_view filePath, std::string_view imgName, eBookUnitTex target, bool keepsOld)
{
	Part* part = Find(PartsOf(imgName), target);
	const std::string name = imgName.empty() ? FileNameOf(filePath) : std::string(imgName);
	// The exchange stores the new name and returns the old one, so a repeated request ends here,
	// before the layers are touched.
	if (!part || std::exchange(part->shown, name) == name)
		return false;
	const auto show = [](Picture& layer, TexturePtr texture) {
		layer.SetEnabled(texture != nullptr);
		layer.SetTexture(std::move(texture));
		layer.TakePictureSize();
	};
	// The old texture must be copied before `source` is overwritten. Its alpha goes back to 1,
	// since an earlier cross-fade has left this layer clear.
	if (keepsOld)
	{
		show(*part->destination, part->source->GetTexture());
		part->destination->SetAlpha(1);
	}
	show(*part->source, imgName.empty() ? AddTexture(filePath, target) : nullptr);
	return true;
}

void UIBookCardCinemaUnit::CrossFadeUnitTexture(std::string_view filePath, float fadeTime, eBookUnitTex target)
{
	if (Change(filePath, {}, target, true))
		CrossFade(fadeTime, {}, target);
}

void UIBookCardCinemaUnit::CrossFadeUnitSprite(std::string_view imgName, float fadeTime, eBookUnitTex target)
{
	if (Change({}, imgName, target, true))
		CrossFade(fadeTime, imgName, target);
}

void UIBookCardCinemaUnit::SetBookUnitTexture(std::string_view filePath, bool fade, eBookUnitTex target)
{
	fade ? CrossFadeUnitTexture(filePath, 1, target) : ChangeUnitTexture(filePath, target);
}

void UIBookCardCinemaUnit::SetBookUnitSprite(std::string_view imgName, bool fade, eBookUnitTex target)
{
	fade ? CrossFadeUnitSprite(imgName, 1, target) : ChangeUnitSprite(imgName, target);
}

void UIBookCardCinemaUnit::CrossFade(float duration, std::string_view imgName, eBookUnitTex target)
{
	for (const eBookUnitTex each : { eBookUnitTex::BODY, eBookUnitTex::FACE })
		if (const Part* part = Find(PartsOf(imgName), each); part && (each == target || target == eBookUnitTex::BODY))
		{
			// Starting from white also drops a tint, such as the grey of Listen; the new picture
			// ends at full colour.
			part->source->SetColor(kClear);
			TweenColor::Begin(part->source->Owner(), duration, kOpaque);
			TweenColor::Begin(part->destination->Owner(), duration, kClear);
		}
}

void UIBookCardCinemaUnit::SetBookUnitTextureSize(eBookUnitTex target)
{
	if (Picture* layer = GetCurrentTaeget(target))
		layer->TakePictureSize();
}

void UIBookCardCinemaUnit::SetBookUnitTextureSize(int width, int height, eBookUnitTex target)
{
	if (Picture* layer = GetCurrentTaeget(target))
		layer->SetSize(width, height);
}

// Colour and place ---------------------------------------------------------------------------------------------------

void UIBookCardCinemaUnit::Tint(std::string_view imgName, std::optional<Color> from, const Color& to, float duration)
{
	for (const Part& part : PartsOf(imgName))
		if (part.source)
		{
			// FadeIn needs this jump: a layer that is opaque already would have nothing to fade.
			if (from)
				part.source->SetColor(*from);
			TweenColor::Begin(part.source->Owner(), duration, to);
		}
}

void UIBookCardCinemaUnit::SetPosistion(std::string_view imgName, const Vec3& position, eBookUnitTex target)
{
	if (const Part* part = Find(PartsOf(imgName), target))
	{
		// Both layers move, or the two pictures would part during a cross-fade.
		part->source->Owner().SetLocalPosition(position);
		part->destination->Owner().SetLocalPosition(position);
	}
}

void UIBookCardCinemaUnit::SetCharLocalScale(float scale)
{
	if (_unitObj)
		_unitObj->SetLocalScale(Vec3(scale));
}

void UIBookCardCinemaUnit::SetBookUnitActive(bool visible)
{
	if (_unitObj)
		_unitObj->SetActive(visible);
}

void UIBookCardCinemaUnit::SetUnitPos(eBookUnitPos pos) { Owner().SetLocalPosition(PlaceOf(pos)); }

void UIBookCardCinemaUnit::MoveTo(eBookUnitPos toPos, float duration) { TweenPosition::Begin(Owner(), duration, PlaceOf(toPos)); }

Task UIBookCardCinemaUnit::Shake(float amount)
{
	// Each offset is added to the place at the start, not to the last one, so the card doesn't
	// drift: an amount of 8 keeps it within 8 units. The loop has no end of its own and runs until
	// it is cancelled.
	const Vec3 origin = Owner().LocalPosition();
	Random random = Random::FromDevice();
	while (true)
	{
		Owner().SetLocalPosition(origin + Vec3(random.InUnitCircle() * amount, 0));
		co_await NextFrame();
	}
}
