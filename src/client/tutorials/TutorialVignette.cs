using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>The place of one hole of a <see cref="TutorialVignette"/>.</summary>
public sealed class TutorialVignetteLocator : Behaviour
{
    public Vector2 raycastMaskHoleMinOffsetBase = new(0), raycastMaskHoleMaxOffsetBase = new(0);
    public RaycastMaskHole raycastMaskHole = null!;

    /// <summary>Shows developers the part of the hole that can be touched.</summary>
    public SceneObject debugOverlay = null!;
    public float falloff = 1, rotation;

    /// <summary>Sets the margins of the part that can be touched; zero for the usual ones.</summary>
    public void SetRaycastMaskHoleOffsets(Vector2 min, Vector2 max)
    {
        var hole = raycastMaskHole.RectTransform;
        (hole.OffsetMin, hole.OffsetMax) = (Or(min, raycastMaskHoleMinOffsetBase), Or(max, raycastMaskHoleMaxOffsetBase));

        static Vector2 Or(Vector2 offset, Vector2 usual) => offset.LengthSquared() < 1e-10f ? usual : offset;
    }
}

/// <summary>Darkens the whole window except for up to four holes with soft edges, and catches the touches beside them.</summary>
public sealed class TutorialVignette : Behaviour
{
    private const int MostHoles = 4;

    /// <summary>For developers. Each thread has its own value, as several games can run in one process.</summary>
    [ThreadStatic] internal static bool showDebugInputArea;

    private static readonly int _color = Shader.Id("_Color");
    private static readonly int[] _locations = Ids("_Location_0"), _roundness = Ids("_Roundness_0"), _rotations = Ids("_Rotation_0");
    private static readonly Shader _shader = Shader.Define(
        "UI/TutorialVignette", 3000,
        [("_Color", Color.White), .. Enumerable.Range(1, MostHoles).SelectMany(n => new (string, object)[] { ($"_Location_0{n}", default(Vector4)), ($"_Roundness_0{n}", 0f), ($"_Rotation_0{n}", 0f) })]);

    private readonly List<TutorialVignetteLocator> _locators = [];
    private readonly (Vector4, float, float)[] _pushed = new (Vector4, float, float)[MostHoles];
    private readonly Material _material = new(_shader);
    private Image _image = null!;
    private RaycastMask _raycastMask = null!;
    private float _alpha = -1;

    public static TutorialVignette Create(EngineObject parent)
    {
        var it = Shape.New<TutorialVignette>("Vignette", "", parent).Stretch();
        it._image = Shape.New<Image>("Dark", "", it).Stretch();
        (it._image.Sprite, it._image.RaycastTarget, it._image.Material) = (Sprite.White, false, it._material);
        it._raycastMask = Shape.New<RaycastMask>("Mask", "", it).Stretch();
        for (var i = 0; i < MostHoles; i++)
        {
            var locator = Shape.New<TutorialVignetteLocator>($"Locator{i + 1}", "", it._raycastMask);
            locator.raycastMaskHole = Shape.New<RaycastMaskHole>("Hole", "", locator).Stretch();
            var overlay = Shape.New<Image>("Touch", "", locator.raycastMaskHole).Stretch();
            (overlay.Sprite, overlay.Color, overlay.KeepAspect, overlay.RaycastTarget) = (Sprite.White, Theme.Color("green/40"), false, false);
            locator.debugOverlay = overlay.SceneObject;
            locator.SceneObject.SetActive(false);
            it._locators.Add(locator);
            it._raycastMask.Holes.Add(locator.raycastMaskHole);
        }
        it.SetAlpha(0);
        it.UpdateInputBlockerDebugArea();
        return it;
    }

    /// <param name="darkenAlpha">The darkness, from 0 to 1.</param>
    /// <param name="blocksInput">Whether only the holes can be touched.</param>
    public void Init(Completion completion, float darkenAlpha, bool blocksInput)
    {
        _raycastMask.Init(completion);
        _raycastMask.RaycastTarget = blocksInput;
        _image.Color = Theme.Color("ink").WithAlpha(darkenAlpha);
    }

    public void UpdateInputBlockerDebugArea()
    {
        foreach (var locator in _locators) locator.debugOverlay.SetActive(showDebugInputArea);
    }

    /// <summary>Stops catching touches, as the darkness is about to disappear.</summary>
    public void LetThrough() => _raycastMask.RaycastTarget = false;

    /// <summary>Returns the object in which the holes are placed.</summary>
    public RectTransform GetHighlightContainer() => _raycastMask.RectTransform;

    public void SetAlpha(float alpha)
    {
        if (alpha == _alpha) return;
        _alpha = alpha;
        _material.Set(_color, Color.White.WithAlpha(alpha));
    }

    public void UpdateHighlight(int index, Vector2 position, Vector2 size, Vector2 anchors, Vector2 offsetMin, Vector2 offsetMax, float falloff, float rotation)
    {
        // There are only four holes.
        if (index >= _locators.Count) return;
        var locator = _locators[index];
        locator.SceneObject.SetActive(true);
        (locator.falloff, locator.rotation) = (falloff, rotation);
        var rect = locator.RectTransform;
        (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta, rect.AnchoredPosition) = (anchors, anchors, size, position);
        locator.SetRaycastMaskHoleOffsets(offsetMin, offsetMax);
    }

    public void ClearHighlights()
    {
        foreach (var locator in _locators) locator.SceneObject.SetActive(false);
    }

    /// <summary>Writes the places of the holes into the material if they have moved, as each change has the whole page drawn again.</summary>
    public void Show()
    {
        var unit = SceneObject.GetInParents<Canvas>(true)!.Root.Transform.WorldScale.X;
        for (var i = 0; i < _locators.Count; i++)
        {
            var locator = _locators[i];
            var hole = (Location: new Vector4(0, 0, 0, locator.falloff), Roundness: 0f, Rotation: 0f);
            if (locator.SceneObject.ActiveInHierarchy)
            {
                var (size, center) = (locator.RectTransform.Rect.Size, locator.RectTransform.OnScreen().Center / Display.Size);
                hole = (new(center, size.Y * unit * 0.5f * locator.falloff, locator.falloff), size.X > 0 ? size.Y / size.X : 0, locator.rotation);
            }
            if (IsNear(hole, _pushed[i])) continue;
            _pushed[i] = hole;
            _material.Set(_locations[i], hole.Location);
            _material.Set(_roundness[i], hole.Roundness);
            _material.Set(_rotations[i], hole.Rotation);
        }
    }

    /// <summary>Whether two places of a hole are nearly the same. The hole does not follow a pulsing button, as the whole page would be drawn again each time.</summary>
    private static bool IsNear((Vector4 Location, float Roundness, float Rotation) hole, (Vector4 Location, float Roundness, float Rotation) shown)
    {
        const float pixels = 3, share = 0.03f;
        var (now, before) = (hole.Location, shown.Location);
        return (new Vector2(now.X - before.X, now.Y - before.Y) * Display.Size).Length() < pixels && MathF.Abs(now.Z - before.Z) <= before.Z * share && now.W == before.W
            && MathF.Abs(hole.Roundness - shown.Roundness) <= shown.Roundness * share && hole.Rotation == shown.Rotation;
    }

    protected override void OnLateFrame() => Show();

    private static int[] Ids(string name) => [.. Enumerable.Range(1, MostHoles).Select(n => Shader.Id($"{name}{n}"))];
}
