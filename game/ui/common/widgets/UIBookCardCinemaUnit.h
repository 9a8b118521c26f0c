/// A portrait that builds itself: a body and a face, each of two layers so that a new picture can cross-fade over the old.
///
///     UIBookCardCinemaUnit& card = CreateBookCardUnit("Akane", "Icon/Char/Full/101_akane", stage);
///     card.SetUnitPos(eBookUnitPos::LeftOut), card.MoveTo(eBookUnitPos::Center, 0.4f);
#pragma once

#include "engine/widget/Image.h"
#include "schema/ScreenEnums.h"

#include <array>
#include <map>

class UIBookCardCinemaUnit : public Component
{
	COMPONENT(UIBookCardCinemaUnit)

public:
	// Paths are addresses without ".png"; their spaces are ignored. An `imgName` addresses the sprite layers in place of the
	// texture layers. Those have no source of pictures, and stay empty.

	void InitBookUnit(std::string_view filePath, int depth, eBookUnitTex target);
	void InitBookSpirteUnit(std::string_view imgName, int depth);

	// Pictures. One that is shown already changes nothing.

	TexturePtr AddTexture(std::string_view filePath, eBookUnitTex target);
	void ChangeUnitTexture(std::string_view filePath, eBookUnitTex target) { Change(filePath, {}, target); }
	void CrossFadeUnitTexture(std::string_view filePath, float fadeTime, eBookUnitTex target);
	void ChangeUnitSprite(std::string_view imgName, eBookUnitTex target) { Change({}, imgName, target); }
	void CrossFadeUnitSprite(std::string_view imgName, float fadeTime, eBookUnitTex target);
	/// With `fade` over a second.
	void SetBookUnitTexture(std::string_view filePath, bool fade, eBookUnitTex target);
	void SetBookUnitSprite(std::string_view imgName, bool fade, eBookUnitTex target);
	/// The body takes the face along.
	void CrossFade(float duration, std::string_view imgName, eBookUnitTex target);

	/// The layer with the present picture; null if there is none of that kind.
	Picture* GetCurrentTaeget(eBookUnitTex target) { return Source(_textures, target); }
	Picture* GetCurrentTarget(eBookUnitTex target) { return Source(_sprites, target); }
	void SetBookUnitTextureSize(eBookUnitTex target);
	void SetBookUnitTextureSize(int width, int height, eBookUnitTex target);

	// Colour, of body and face together

	void SetColor(std::string_view imgName, const Color& color, float duration = 0) { Tint(imgName, {}, color, duration); }
	void Talk(std::string_view imgName, float duration) { SetColor(imgName, { 1, 1, 1, 1 }, duration); }
	void Stand(std::string_view imgName, float duration) { Talk(imgName, duration); }
	void Listen(std::string_view imgName, float duration) { SetColor(imgName, { 0.5f, 0.5f, 0.5f, 1 }, duration); }
	void FadeIn(std::string_view imgName, float duration) { Tint(imgName, Color{ 1, 1, 1, 0 }, { 1, 1, 1, 1 }, duration); }
	void FadeOut(std::string_view imgName, float duration) { SetColor(imgName, { 1, 1, 1, 0 }, duration); }
	void FadeInBlack(std::string_view imgName, float duration) { Tint(imgName, Color{ 0, 0, 0, 0 }, { 1, 1, 1, 1 }, duration); }
	void FadeOutBlack(std::string_view imgName, float duration) { SetColor(imgName, { 0, 0, 0, 0 }, duration); }
	/// Whichever kind of layers it has.
	void FadeIn(float duration) { FadeIn(OwnKind(), duration); }
	void FadeOut(float duration) { FadeOut(OwnKind(), duration); }

	// Place

	void SetPosistion(std::string_view imgName, const Vec3& position, eBookUnitTex target);
	void SetCharLocalScale(float scale);
	void SetUnitPos(eBookUnitPos pos);
	void MoveTo(eBookUnitPos toPos, float duration);
	bool BookUnitActiveSelf() const { return _unitObj && _unitObj->IsActiveSelf(); }
	void SetBookUnitActive(bool visible);
	void PlayShakeCard(float amount) { _shake.Start(Shake(amount)); }
	/// It stays where the shake has left it.
	void StopShakeCard() { _shake.Cancel(); }

private:
	struct Part
	{
		Ref<Picture> source, destination; // the present picture, and the one that fades away
		std::string shown;
	};
	using Parts = std::array<Part, 2>; // body, face

	void Build(Parts& parts, const char* kind, int depth);
	Parts& PartsOf(std::string_view imgName) { return imgName.empty() ? _textures : _sprites; }
	std::string_view OwnKind() const { return _textures[0].source ? "" : "sprite"; }
	static Part* Find(Parts& parts, eBookUnitTex target);
	static Picture* Source(Parts& parts, eBookUnitTex target);
	/// False if nothing changes. With `keepsOld` the old picture goes to the other layer.
	bool Change(std::string_view filePath, std::string_view imgName, eBookUnitTex target, bool keepsOld = false);
	void Tint(std::string_view imgName, std::optional<Color> from, const Color& to, float duration);
	Task Shake(float amount);

	Ref<Object> _unitObj;
	Parts _textures, _sprites;
	std::map<std::pair<bool, std::string>, TexturePtr> _cache; // by whether it is a face, and file name
	TaskSlot _shake;
};

UIBookCardCinemaUnit& CreateBookCardUnit(const std::string& name, std::string_view texPath, Object& parent, int depth = 2);
UIBookCardCinemaUnit& CreateBookCardUnitWithSprite(const std::string& name, std::string_view imgName, Object& parent);
