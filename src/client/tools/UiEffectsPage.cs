/*
 * Builds one gallery sheet on which effect components can be tried by hand. Open lays out the
 * sections from top to bottom, adds the components to newly made images and sets their fields,
 * then gives the sheet its buttons. The buttons reach the components through captured locals; the
 * page has no fields, so a second Open starts with new objects. Sparks makes the particle object
 * that the medal's sequence uses as a prefab.
 */
using Art;
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows effects for elements of the interface: groups of effects, movement along a line, changing colours, dark edges.</summary>
internal sealed class UiEffectsPage : GalleryPage
{
    public override string Name => "uieffects";
    public override int Order => 71;

    public override void Open(GallerySheet sheet)
    {
        sheet.Ground();
        var page = sheet.Column(28);

        var medal = Sign("medal", "gold", Section("UiEffectsSequence, UiEffectsParticles", page), 200);
        var sequence = medal.SceneObject.Add<UiEffectsSequence>();
        var (grows, shines, bursts) = (medal.SceneObject.Add<UiTweenAnimation>(), medal.SceneObject.Add<UiEffectsSheen>(), medal.SceneObject.Add<UiEffectsParticles>());
        // The chain has two links of one tween each: 0.4 s towards 1.2, then 0.3 s back to one. It
        // ends at one, so that a full run leaves no enlargement behind.
        grows.tweenConfigChain.AddRange([[new() { target = new(1.2f), easeType = Ease.BackOut, duration = 0.4f }], [new() { target = Vector3.One, easeType = Ease.CubicInOut, duration = 0.3f }]]);
        (shines.TargetImage, shines.Enabled) = (medal, false);
        (bursts.ParticlesPrefab, bursts.TargetTransform, bursts.Delay) = (Sparks(sheet.Body), medal.Transform, 0.2f);
        sequence.UiEffectsSequenceElements.AddRange([grows, shines, bursts]);

        var way = Shape.New<RectTransform>("Way", "", Section("FollowLineTween", page)).Size(900, 90);
        var line = way.SceneObject.Add<FollowLineTween>();
        (line.Target, line.points) = (Sign("coin", "gold", way, 80).RectTransform, [new(-0.4f, 0), new(0.4f, 0)]);
        // Target and points have to be set before this call. The button for the line calls the
        // same Trigger again.
        line.Trigger();

        var kept = Shape.New<RectTransform>("Frame", "", Section("TransformResizer, ScaleTransformWithRect2", page)).Size(900, 240);
        Panel("pill", kept, Align.MiddleCenter, 0, 0, 0, 0).SceneObject.Add<TransformResizer>();
        var scaled = Sign("star", "cyan", kept, Align.MiddleRight, -80, 0, 100);
        var scale = scaled.SceneObject.Add<ScaleTransformWithRect2>();
        (scale.sourceRect, scale.targetTransform, scale.referenceSize) = (kept, scaled.Transform, 160);

        var row = Row(Section("CustomUIShaderGreyScaler, shader_scroll, ImageAnimateUIAdditiveShader", page), 40);
        // A new material is made from the shader, so that _Lumins is not changed on the shared
        // Materials.Grey. Both pictures below get this one instance.
        Material coloured = new(Materials.Grey.Shader);
        coloured.Set(Shader.Id("_Lumins"), 0f);
        // The closing ToArray is needed because Select is lazy: without it the pictures would not
        // be made here, and each press of Grey would add new ones to the row.
        var greyed = ((ReadOnlySpan<string>)["chest", "coins"]).ToArray().Select(thing =>
        {
            var image = Sign("coin", "white", row, 150);
            (image.Sprite, image.Material) = (ThingArt.Get(thing), coloured);
            var scaler = image.SceneObject.Add<CustomUIShaderGreyScaler>();
            scaler.Image = image;
            return scaler;
        }).ToArray();
        var lit = Sign("coin", "white", row, 150);
        // The object is off while shader_scroll is added and set, so that the component first
        // becomes active with its material, a duration of 2 and a delay of 1 in place.
        lit.SceneObject.SetActive(false);
        (lit.Sprite, lit.Material) = (ThingArt.Get("chest"), new Material(Materials.Sheen.Shader));
        (lit.SceneObject.Add<shader_scroll>().duration, lit.Get<shader_scroll>()!.delayInterval) = (2, 1);
        lit.SceneObject.SetActive(true);

        var shining = Sign("star", "gold", row, 150);
        shining.Material = Materials.Shine;
        var shine = shining.SceneObject.Add<ImageAnimateUIAdditiveShader>();
        // Materials.Shine is shared, so the component is asked for its own instance before the
        // Shine button animates the multiplier to 3.
        shine.InstantiateMaterial = true;

        var stage = Shape.New<RectTransform>("Stage", "", Section("MovieOverlay", page)).Size(900, 150);
        Sign("medal", "gold", stage, Align.MiddleCenter, 0, 0, 60);
        var shot = Sign("star", "cyan", stage, Align.MiddleCenter, 0, 0, 150);
        // Added after the medal and the star, so that it draws over both. Its alpha starts at 0,
        // which leaves the stage visible until a button darkens it.
        var black = Panel("", stage, Align.MiddleCenter, 0, 0, 900, 150);
        var movie = black.SceneObject.Add<MovieOverlay>();
        (black.Color, movie.fullBlack, movie.content) = (Color.Black.WithAlpha(0), black, shot.SceneObject);

        var edges = sheet.Body.SceneObject.Add<CameraVignetteControl>();
        (edges.CameraVignette, edges.Brightness) = (CameraVignette.Create(sheet.Body), 0.4f);

        // Lives on after Open because the Grey button captures it. Both scalers get the same value
        // on each press, so they can't drift apart.
        var isGrey = false;
        sheet.Controls =
        [
            new DebugButton("Together", () => Play(false)), new DebugButton("One after the other", () => Play(true)), new DebugButton("Stop", sequence.Stop),
            new DebugButton("Along the line", line.Trigger), new DebugButton("Grey", () =>
            {
                isGrey = !isGrey;
                foreach (var scaler in greyed) scaler.SetGreyScale(isGrey);
            }),
            new DebugButton("Shine", () => Tween.To(shine, () => shine.AdditiveMultiplier, much => shine.AdditiveMultiplier = much, 3f, 0.5f).OnDone(shine.ResetShader)),
            new DebugButton("To black", movie.FadeToBlack), new DebugButton("Fade in", movie.FadeIn), new DebugButton("Fade away", movie.FadeAway), new DebugButton("Grow out", movie.TransitionOut),
            new DebugButton("Other edges", () =>
            {
                // Turns 0 into 1 and 1 into 0, so presses alternate between two types.
                // SetVignetteType takes no argument, so the type has to be set before it.
                edges.CameraVignetteType = 1 - edges.CameraVignetteType;
                edges.SetVignetteType();
            }),
        ];

        void Play(bool inSequence)
        {
            sequence.PlayInSequence = inSequence;
            sequence.Play();
        }
    }

    private static SceneObject Sparks(EngineObject parent)
    {
        var place = Shape.New<RectTransform>("Sparks", "", parent).SceneObject;
        // Switched off before the particle system is added and returned that way, as it is a
        // template for the sequence and should not burst on the sheet itself.
        place.SetActive(false);
        var sparks = place.Add<ParticleSystem>();
        place.Add<QuadGraphic>();
        (sparks.SharedMaterial, sparks.Space, sparks.Size, sparks.Life, sparks.Speed) = (EffectPictures.Get(Spot.Glow, true), ParticleSpace.Local, (20, 50), (0.4f, 0.9f), (100, 400));
        (sparks.Burst, sparks.Max, sparks.Rate, sparks.Duration, sparks.Color) = (24, 24, default, 0.05f, (Palette.Gold, Palette.Cyan));
        // A spark is gone after at most 0.05 + 0.9 = 0.95 s, so 2 s do not cut the burst short.
        // Raise this along with longer lives.
        place.Add<PoolableEffect>().poolAfterSeconds = 2;
        return place;
    }
}
