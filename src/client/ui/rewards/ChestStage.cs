/*
 * Builds a hall with its own camera and shows a chest in it as two models, a closed and an open
 * one, of which at most one is active. Create comes first, then Show, which replaces the models;
 * Drop and Rattle need a chest from Show, while Open, Close and Jump do nothing without one. The
 * movements are tweens on the scale, position and angles of the active model. The lens is fitted
 * to the given area whenever the size of the display changes.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>The 3D background for rewards: a tall, bright hall, with or without a chest.</summary>
internal sealed class ChestStage : Behaviour
{
    private const float DropSeconds = 0.55f, Height = 9, Size = 1.5f;

    private static readonly Color _ambient = new(0.40f, 0.42f, 0.72f);

    private RectTransform _place = null!;
    private LensInPlace _lens = null!;
    /// <summary>
    /// Both are set or both are null, as Show changes them together.
    /// </summary>
    private SceneObject? _closed, _open;
    /// <summary>
    /// The display size of the last fitting. It starts at zero, so the first late frame already
    /// fits the lens.
    /// </summary>
    private Vector2 _fitted;

    private Transform Chest => _closed!.Transform;

    /// <param name="place">The area in whose middle the chest appears.</param>
    public static ChestStage Create(RectTransform place)
    {
        var it = new SceneObject("Chest stage").Add<ChestStage>();
        it._place = place;
        foreach (var part in (ReadOnlySpan<SceneObject>)[PlaceArt.Sanctum(Color.Rgb(0x1B1440), Color.Rgb(0x4A2A78), Color.Rgb(0xFFB02B), 4.6f, 4.2f), StageArt.Floor(Color.Rgb(0x2A2358), 0.02f)])
            part.Transform.SetParent(it.Transform, false);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.SetParent(it.Transform, false);
        (camera.Near, camera.Far) = (1, 160);
        // The position has to be set before LookAt, which turns the camera from where it stands:
        // 1.9 down over a distance of 18.2, about 6 degrees.
        camera.Transform.Position = new(0, 5.2f, -18.2f);
        camera.Transform.LookAt(new(0, 3.3f, 0));
        it._lens = camera.SceneObject.Add<LensInPlace>();
        (it._lens.Angle, it._lens.Shape) = (26, 0.8f);
        return it;
    }

    /// <param name="color">The colour of the chest; null for none.</param>
    public void Show(Color? color)
    {
        // Show may be called again, so the old models go first. Clearing the fields lets Open and
        // Close see that there is no chest.
        foreach (var old in (ReadOnlySpan<SceneObject?>)[_closed, _open])
            if (old != null) Destroy(old);
        (_closed, _open) = (null, null);
        if (color is not { } rarity) return;
        (_closed, _open) = (Model("chest"), Model("chest.open"));
        _open.SetActive(false);

        SceneObject Model(string name)
        {
            var model = ThingArt.Model(name, rarity);
            model.Transform.SetParent(Transform, false);
            (model.Transform.LocalScale, model.Transform.LocalAngles) = (new(Size), new(0, 14, 0));
            return model;
        }
    }

    /// <summary>Lets the chest fall down and bounce.</summary>
    public Tween Drop()
    {
        // Lifted at once, not only when the tween starts. The fall speeds up for 0.55 seconds;
        // then the chest is squashed to 1.68 wide and 1.2 high and springs back to 1.5 within 0.35
        // seconds.
        Chest.LocalPosition = new(0, Height, 0);
        var landing = Tween.To(Chest, () => new Vector3(Size * 1.12f, Size * 0.8f, Size * 1.12f), it => Chest.LocalScale = it, new Vector3(Size), 0.35f, Ease.BackOut);
        return Tween.Chain(Tween.To(Chest, () => new Vector3(0, Height, 0), it => Chest.LocalPosition = it, Vector3.Zero, DropSeconds, Ease.CubicIn), landing);
    }

    /// <summary>Lets the closed chest rattle.</summary>
    public Tween Rattle()
    {
        // Three swings around the resting angle of 14 degrees, which fade out so that the turn
        // ends at rest. At a twelfth of the way the sine is 1 and the angle 14 + 5 * 11/12, about
        // 18.6.
        var turn = Tween.To(Chest, () => 0f, it => Chest.LocalAngles = new(0, 14 + MathF.Sin(it * MathF.Tau * 3) * 5 * (1 - it), 0), 1f, 0.6f);
        var whole = Tween.Chain(turn, Tween.Pause(0.9f));
        // Repeats without end, 1.5 seconds a round with the pause, so the caller has to stop the
        // returned tween.
        whole.Loops = -1;
        return whole;
    }

    public void Open()
    {
        // A second call must not make the open chest jump again.
        if (_closed == null || _open!.ActiveSelf) return;
        _closed.SetActive(false);
        _open.SetActive(true);
        Jump();
    }

    /// <summary>Closes the empty chest.</summary>
    /// <returns>Null when no chest was open.</returns>
    public Tween? Close()
    {
        if (_open is not { ActiveSelf: true }) return null;
        _open.SetActive(false);
        _closed!.SetActive(true);
        // The chest may have been opened while it was falling.
        (Chest.LocalPosition, Chest.LocalAngles) = (Vector3.Zero, _open.Transform.LocalAngles);
        return Jump(Chest);
    }

    /// <summary>Lets the open chest jump when a reward comes out.</summary>
    public void Jump()
    {
        if (_open is { ActiveSelf: true }) Jump(_open.Transform);
    }

    /// <summary>
    /// Starts stretched, 1.38 wide and 1.71 high, and springs back to 1.5.
    /// </summary>
    private static Tween Jump(Transform chest) =>
        Tween.To(chest, () => new Vector3(Size * 0.92f, Size * 1.14f, Size * 0.92f), it => chest.LocalScale = it, new Vector3(Size), 0.4f, Ease.BackOut);

    /// <summary>
    /// These settings are static and not part of the stage, so they are set at each enabling.
    /// </summary>
    protected override void OnEnabled() => (RenderSettings.Mood, RenderSettings.Ambient) = (Mood.Stage, _ambient);

    protected override void OnLateFrame()
    {
        if (_fitted == Display.Size) return;
        _fitted = Display.Size;
        var seen = _place.OnScreen();
        // The lens wants fractions of the display: an area that starts at 250 and is 500 wide on a
        // display of 1000 gives 0.25 and 0.5.
        _lens.Area = new(seen.Min / Display.Size, seen.Size / Display.Size);
        _lens.Fit();
    }
}
