using Engine;

namespace KalnClient;

/// <summary>A part of a <see cref="RaycastMask"/> that lets touches through.</summary>
public sealed class RaycastMaskHole : Behaviour;

/// <summary>Catches every touch outside of its holes. If a step waits for one button, only that button can be touched within them.</summary>
public sealed class RaycastMask : Graphic
{
    public List<RaycastMaskHole> Holes = [];
    private Completion? _completion;
    private Button? _button;
    private bool _skippingRaycast;

    public void Init(Completion completion) => _completion = completion;

    public override bool Raycast(Vector2 screen, Camera? camera)
    {
        if (_skippingRaycast) return false;
        foreach (var hole in Holes)
        {
            if (!hole.SceneObject.ActiveInHierarchy || hole.RectTransform == RectTransform || !hole.RectTransform.Contains(screen, camera)) continue;
            if (_completion is not { PressButton: { Enable: true } press } || QMInput.touchCount < 1) return false;
            TryLoadButton(press.TypeId, press.DynamicId);
            if (_button == null || IsUnder(screen, _button)) return false;
        }
        return true;
    }

    protected override void Fill(QuadList quads) { }

    /// <summary>Whether the button lies at a point of the screen. A part of it, such as its label, may cover it.</summary>
    private bool IsUnder(Vector2 screen, Button button)
    {
        _skippingRaycast = true;
        try
        {
            return EventRouter.RaycastAll(screen).Exists(hit => hit.SceneObject.GetInParents<Button>() == button);
        }
        finally
        {
            _skippingRaycast = false;
        }
    }

    private void TryLoadButton(TutorialType tutorialTypeId, string? tutorialDynamicId)
    {
        // The button is searched for again if it has changed, as lists reuse their widgets for other entries.
        if (_button != null && _button.ActiveAndEnabled && TutorialElements.Of(_button.SceneObject) is { } known && TutorialElements.Is(known, tutorialTypeId, tutorialDynamicId)) return;
        _button = TutorialElements.Find(tutorialTypeId, tutorialDynamicId)?.Get<Button>();
    }
}
