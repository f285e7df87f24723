/*
 * Exercises the effect tools over and over, so that each can be watched without input. The models
 * on the left come from Models, where Again, Repeat and Later restart effects and fades on timers.
 * Open adds three pictures at the upper right, all filmed by cameras of one small place far below
 * the gallery, and each picture tries another way of feeding a texture. Repeater drives everything
 * that recurs, while Later runs a single delayed step.
 */
using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Shows the tools behind effects: parts with names and delays, fades, the light of fires, and pictures of small scenes.</summary>
internal sealed class EffectLayerPage : ModelPage
{
    private const int PictureSize = 300, SquareSize = 16;

    public override string Name => "layer";
    public override int Order => 33;
    protected override int Columns => 2;
    protected override Vector2 Cell => new(6.4f, 6.9f);
    protected override float Pitch => 40;
    protected override float Foot => 0.35f;
    protected override SceneObject? Place() => TileArt.Get("desert", "Plain", 0, 0);

    /// <summary>
    /// The list is made on first use and then kept, but a model is built only when its function is
    /// called. The names "hit" and "loop" have to match those in CreateEffects.
    /// </summary>
    protected override IReadOnlyList<(string, Func<SceneObject>)> Models => field ??=
    [
        ("One part after the other", () => Again(effects => effects.PlayEffect("hit"), 2.4f)),
        ("Stretched to a goal", () => Again(effects => effects.PlayEffectStretched("hit", effects.Transform.Position, effects.Transform.Position + new Vector3(2, 1, 0), new(0, 0, 0.5f)), 2.4f)),
        ("Stopped half-way", () => Again(effects =>
        {
            effects.PlayEffect("loop");
            Later(effects, 1, () => effects.StopEffect("loop"));
        }, 3)),
        ("Fading", () =>
        {
            var unit = Unit(2);
            var fade = unit.Add<FadeOverTime>();
            Repeat(fade, 3, () =>
            {
                fade.FadeIn();
                Later(fade, 1.5f, fade.FadeOut);
            });
            return unit;
        }),
    ];

    /// <summary>The place in the corner is only seen by its own camera.</summary>
    public override void Open(GallerySheet sheet)
    {
        base.Open(sheet);
        SceneObject place = new("Place");
        var unit = Unit(3);
        unit.Transform.SetParent(place.Transform, false);
        unit.SetActive(true);
        var scene = place.Add<RenderTextureScene>();
        scene.RenderCamera = Look("Camera");
        // Moving the place takes the unit and the first camera along, and later cameras join it by
        // local position. At 1000 below, and with cameras that see no further than 20, neither
        // scene shows up in the other.
        place.Transform.Position = new(0, -1000, 0);
        var image = Picture("Picture", -20);
        var display = image.SceneObject.Add<RenderTextureSceneDisplay>();
        (display.TargetRawImage, display.DirectSceneReference, display.UseDynamicResolution) = (image, scene, true);
        display.Show(true);

        // The second picture shows the same place, but its camera is switched off every other time
        var (camera, still) = (Look("Resting camera"), Picture("Still picture", -40 - PictureSize));
        // Camera and image share one texture, so the image goes on showing the last picture while
        // the camera rests.
        still.Texture = camera.Target = new(PictureSize, PictureSize, depth: true);
        camera.SceneObject.Add<UnsetRenderTextureOnDestroy>();
        // The timer sits on the place and not on the camera's object, because an object that is
        // switched off gets no frames and could not switch itself on again.
        Repeat(scene, 1.5f, () => camera.SceneObject.SetActive(!camera.SceneObject.ActiveSelf));

        // The third picture leaves the window and comes back, over a ground of squares
        var ground = Picture("Ground", -60 - PictureSize * 2);
        ground.Texture = new(SquareSize * 2, SquareSize * 2);
        // Writes 32 x 32 pixels row by row. Both comparisons agree in two opposite squares: (20,
        // 20) is false == false and gets "line", while (3, 20) is true == false and gets "night".
        ground.Texture.Write([.. from y in Enumerable.Range(0, SquareSize * 2) from x in Enumerable.Range(0, SquareSize * 2) select Theme.Color(x < SquareSize == y < SquareSize ? "line" : "night")]);
        ground.SceneObject.Add<AdjustRawImageSettingsForTiling>();
        var moving = Shape.New<RawImageRt>("Moving picture", "", ground).Place(Align.MiddleCenter, 0, 0);
        moving.RectTransform.SizeDelta = new(PictureSize - 4 * SquareSize, PictureSize - 4 * SquareSize);
        (moving.RenderCamera, moving.UseDynamicResolution, moving.UseAntiAliasing, moving.DisableCameraWhenOffscreen) = (Look("Moving picture's camera"), true, true, true);
        // Comes after the camera and the options above, which the texture is made from.
        moving.CreateRT();
        Pieces.Sign("search", "gold", sheet.Body, SquareSize * 2).SceneObject.Add<Follow2dIn2d>().TransformToFollow = moving.RectTransform;
        // Goes out to x = -450 if the picture stands exactly at zero, and otherwise back to zero.
        // The move takes 1 of the 3 seconds, so it has ended before the next choice reads the
        // position.
        Repeat(scene, 3, () => Tween.To(moving, () => moving.RectTransform.AnchoredPosition, at => moving.RectTransform.AnchoredPosition = at,
            moving.RectTransform.AnchoredPosition == default ? new(PictureSize * -1.5f, 0) : default, 1));

        Camera Look(string name)
        {
            var it = new SceneObject(name).Add<Camera>();
            it.Transform.SetParent(place.Transform, false);
            (it.Transform.LocalPosition, it.Far, it.FieldOfView) = (new(0, 1.6f, -7), 20, 34);
            return it;
        }

        RawImage Picture(string name, float x)
        {
            var it = Shape.New<RawImage>(name, "", sheet.Body).Place(Align.UpperRight, x, -20);
            it.RectTransform.SizeDelta = new(PictureSize, PictureSize);
            return it;
        }
    }

    /// <summary>
    /// The one number picks faction and weapon alike, so it has to be a valid index of Faction.All;
    /// 2 and 3 are used here.
    /// </summary>
    private static SceneObject Unit(int i) => PlanPage.Facing(new UnitLook($"layer {i}", Faction.All[i], Plan.Fighter, (Weapon)i, Element.Steel, i));

    private static SceneObject Again(Action<NamedEffects> play, float seconds)
    {
        var effects = CreateEffects();
        Repeat(effects, seconds, () => play(effects));
        return effects.SceneObject;
    }

    /// <summary>Makes an effect that ends by itself, and one that lasts.</summary>
    internal static NamedEffects CreateEffects()
    {
        var effects = new SceneObject("Effects").Add<NamedEffects>();
        // The parts of "hit" begin at 0, 0.5 and 1 second, which fits into the 2.4 seconds after
        // which Again plays it anew. "loop" lasts until StopEffect is called with its name.
        effects.effects =
        [
            new()
            {
                name = "hit", components =
                [
                    new() { effect = AbilityArt.Effect("ward", Element.Plasma) }, new() { effect = AbilityArt.Effect("burst", Element.Fire), delay = 0.5f },
                    new() { effect = AbilityArt.Effect("burst", Element.Blood), delay = 1, scale = 1.5f },
                ],
            },
            new() { name = "loop", looping = true, components = [new() { effect = AbilityArt.Effect("ring", Element.Plasma, 1, 20), followLocator = true }] },
        ];
        return effects;
    }

    private static void Repeat(Behaviour on, float seconds, Action action) => on.SceneObject.Add<Repeater>().Start(seconds, action);
    private static void Later(Behaviour on, float seconds, Action action) => on.Run(FadeOverTime.After(seconds, action));

    private sealed class Repeater : Behaviour
    {
        private float _every, _left;
        private Action _action = null!;

        public void Start(float every, Action action) => (_every, _action) = (every, action);

        protected override void OnFrame()
        {
            // Start leaves _left at zero, so the action runs in the first frame and then once per
            // interval. Start has to be called before that frame, as _action is null until then.
            if ((_left -= Clock.Delta) > 0) return;
            _left = _every;
            _action();
        }
    }
}
