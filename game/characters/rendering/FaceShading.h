/// Shader inputs for toon faces (head axes, the light term of the SDF shadow map) and the extra render passes that go with
/// them.
#pragma once

#include "engine/render/Renderer.h"

/// Writes "_HeadForward" and "_HeadRight" into the materials of the renderer on its object, every frame.
class HeadTowards : public Component
{
public:
	FIELDS(HeadTowards, targetTr)

	/// With a target, such as a cut-scene's camera, the face counts as turned towards it; null goes back to its own axes.
	void Init(Object* target);
	void SetHeadDirection() const;

protected:
	void OnLateFrame() override { SetHeadDirection(); }

private:
	Ref<Object> targetTr;
};

/// Sits on a bone and writes that bone's axes into the materials of other renderers.
class Shader_HeadTowards : public Component
{
public:
	FIELDS(Shader_HeadTowards, faces)

	std::vector<Ref<Drawable>> faces;

protected:
	void OnLateFrame() override;
};

/// Writes "_LdotFL", how far the light stands in front of and to the left of the face, into the renderer on its object. It
/// runs after the look-at solver, so it follows a turned head.
class SetSDFShadowProperty : public Component
{
public:
	FIELDS(SetSDFShadowProperty, mainLight, forward, left, headTr)

	/// A head that the template names is kept.
	void Init(Light& light, Object* head);
	void UpdateSDF() const;

	Ref<Light> mainLight;
	Vec3 forward{ 0, 0, 1 }; // the face's axes in the head's space
	Vec3 left{ -1, 0, 0 };
	Ref<Object> headTr;

protected:
	void OnLateFrame() override { UpdateSDF(); }

private:
	bool _isInit = false;
};

/// Base of the components that add a pass to every camera while they are active. Several of a kind share one pass.
class RenderFeature : public Component
{
protected:
	virtual ExtraPass MakePass() const = 0;
	void OnActivated() override;
	void OnDeactivated() override;

private:
	std::shared_ptr<ExtraPass> _pass;
};

/// Lets front hair throw its shadow on faces: draws it into "_HairShadowMask", which their shader reads. It stands where figures
/// are seen closely; elsewhere the shadow is too small for its price.
class RenderFrontHairShadowMaskFeature : public RenderFeature
{
	COMPONENT(RenderFrontHairShadowMaskFeature)

	static constexpr const char* kPass = "HairShadowMask";

	// Figures between widgets are drawn after all that is usually solid.
	ExtraPass MakePass() const override { return { .pass = kPass, .lastQueue = 100000, .texture = "_HairShadowMask" }; }
	void OnActivated() override;
	void OnDeactivated() override;
};

/// Draws the outlines of all render queues in a pass of their own.
class RenderOutlineFeature : public RenderFeature
{
	FIELDS(RenderOutlineFeature, renderPassEvent)

	ExtraPass MakePass() const override
	{
		return { .event = static_cast<ePassEvent>(renderPassEvent), .pass = "Outline", .lastQueue = 100000 };
	}

	int renderPassEvent = static_cast<int>(ePassEvent::AfterOpaque);
};
