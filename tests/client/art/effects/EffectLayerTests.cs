/*
 * Checks how named effects are found, played, stopped and pooled, and how fades, render textures
 * and tiled images behave over simulated frames. Tests build effects with Effect, whose parts are
 * templates that Template keeps by name, play them through NamedEffects, let time pass with Step
 * and read from Shown what is visible. xUnit makes a new instance for every test case, so world
 * and templates start fresh. Static switches such as EffectsPlayer.disableEffects outlive a case,
 * and the test that sets one has to put it back.
 */
using Engine;
using Engine.Views;

namespace KalnClient.Tests;

/// <summary>Effects that objects are asked for by name, and the pool from which their parts come.</summary>
public sealed class EffectLayerTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    /// <summary>
    /// One name has to give one object, because the pool finds its copies by the template they were
    /// made from.
    /// </summary>
    private readonly Dictionary<string, SceneObject> _templates = [];

    public void Dispose() => _world.Dispose();

    private SceneObject Template(string name)
    {
        if (_templates.TryGetValue(name, out var known)) return known;
        SceneObject made = new(name);
        made.Add<PoolableEffect>();
        // FindAll leaves out inactive objects, so Shown tells of the copies and not of their
        // templates.
        made.SetActive(false);
        return _templates[name] = made;
    }

    /// <summary>
    /// Effects made here are all called hit, so a single PlayEffect reaches the unit's own and
    /// those of its packages; the part's name tells which of them played.
    /// </summary>
    private Effect Effect(string part, bool overrides = false, float delay = 0, bool looping = false) =>
        new() { name = "hit", overrides = overrides, looping = looping, components = [new() { effect = Template(part), delay = delay }] };

    /// <summary>
    /// Copies bear the name of their template. Sorting makes the text independent of the order of
    /// finding, and two copies of one part give its name twice.
    /// </summary>
    private static string Shown => string.Join(' ', SceneObject.FindAll<PoolableEffect>().Select(it => it.SceneObject.Name).Order());

    /// <summary>
    /// The order is a, b, c and then the unit's own effects. With b overriding, a is silent and b,
    /// c and own are left; when own overrides, it is alone.
    /// </summary>
    [Theory]
    [InlineData("", "a b c own")]
    [InlineData("own", "own")]
    [InlineData("b", "b c own")]
    public void TheLastPackageThatOverridesKeepsThoseBeforeItSilent(string overriding, string shown)
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("own", overriding == "own")];
        effects.effectPackages = [.. from name in (string[])["a", "b", "c"] select new NamedEffects.EffectPackageEntry { package = new() { effects = [Effect(name, overriding == name)] } }];
        effects.PlayEffect("hit");
        Assert.Equal(shown, Shown);
    }

    [Theory, InlineData(false, "own"), InlineData(true, "")]
    public void PartsThatDoNotComeFromThePoolAreSeenTooUnlessEffectsAreSwitchedOff(bool isOff, string shown)
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("own")];
        EffectsPlayer.disableEffects = isOff;
        effects.PlayEffectWithParameters("hit", new() { forceUnpooled = true });
        // The switch is static, so it is set back before the assertion: a failed comparison then
        // does not leave effects off for later tests.
        EffectsPlayer.disableEffects = false;
        Assert.Equal(shown, Shown);
    }

    /// <summary>A part that comes late to an effect that was stopped goes again, and one that returned by itself is not taken from its next user.</summary>
    [Fact]
    public void NothingStaysOfWhatWasStoppedAndNothingIsTakenFromOthers()
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("late", delay: 0.5f, looping: true)];
        effects.PlayEffect("hit");
        effects.PlayEffect("hit");
        effects.StopEffect("hit");
        // The part is due after 0.5 seconds, when its effect is already stopped. It still appears,
        // once for two calls, and must be gone 2.2 seconds later although it loops.
        Step(0.6f);
        Assert.Equal("late", Shown);
        Step(2.2f);
        Assert.Equal("", Shown);

        var first = EffectPool.Get(Template("late"));
        // This return is due in one second, but the next line gives the object back at once and it
        // is handed out again. Stepping 1.5 seconds passes the old date, which must not switch it
        // off for its new user.
        EffectPool.Release(first, 1);
        first.Get<PoolableEffect>()!.ReturnToPool();
        Assert.Same(first, EffectPool.Get(Template("late")));
        Step(1.5f);
        Assert.True(first.ActiveInHierarchy);
    }

    /// <summary>Whoever falls takes what still burns on him along, and the next one would need a new fire.</summary>
    [Fact]
    public void WhatHangsOnSomebodyWhoGoesIsThereForTheNextOne()
    {
        SceneObject unit = new("unit"), fire = new("fire");
        fire.Add<ParticleSystem>().Loop = true;
        fire.Add<Art.EffectEnd>();
        fire.SetActive(false);
        var burning = EffectPool.Get(fire);
        burning.Transform.SetParent(unit.Transform, false);
        Step(0.5f);
        // Destroying a unit destroys its children too, so the fire has to be let go first, or the
        // pool could not hand out the same object below.
        EffectPool.ReleaseChildEffects(unit);
        EngineObject.Destroy(unit);
        Step(0.1f);
        Assert.Same(burning, EffectPool.Get(fire));
    }

    [Fact]
    public void WhatWasToldToEndIsAsGoodAsNewForTheNextOne()
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("sparks", looping: true)];
        Template("sparks").Add<ParticleSystem>().Loop = true;
        for (var use = 0; use < 2; use++)
        {
            effects.PlayEffect("hit");
            Step(1);
            // The lower bound fails if the reused system no longer emits, the upper one if
            // particles pile up from one use to the next.
            Assert.InRange(SceneObject.FindAll<ParticleSystem>().Single().Count, 1, 20);
            effects.KillEffect("hit");
        }
    }

    [Fact]
    public void WhatIsOnlyHeardBeginsAgainWhenItsObjectComesBack()
    {
        var effects = new SceneObject("bar").Add<NamedEffects>();
        effects.effects = [new() { name = "fills", looping = true, soundComponents = [new() { soundEvent = new(), stopOnEffectStop = true }] }];
        effects.PlayEffect("fills");
        effects.PlayEffect("fills");
        effects.SceneObject.SetActive(false);
        effects.SceneObject.SetActive(true);
        effects.PlayEffect("fills");
        effects.PlayEffect("empties");
        // Asked has the latest request first. Read from the end: the first fills finds one effect,
        // the second finds it still playing, the third finds it silent because the object was
        // inactive in between, and empties finds none.
        Assert.Equal([(0, 0), (1, 0), (1, 1), (1, 0)], EffectPool.Asked.Select(it => (it.Found, it.StillPlaying)));
    }

    /// <summary>An effect that would go on for ever, after one second and after three.</summary>
    [Theory]
    [InlineData("goes on", "late late"), InlineData("is stopped", "late "), InlineData("is stopped soon", " "), InlineData("is killed", " "), InlineData("its unit is blown apart", "late ")]
    public void WhatIsToldToEndHasItsMoment(string what, string shown)
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("late", looping: true)];
        // Reported before the effect is played, so it has to act on what begins afterwards: the
        // part is there after one second and gone after three, though nobody stops it.
        if (what == "its unit is blown apart") SoundPlayer.GetOrCreate().OnOverkill(effects.SceneObject, null);
        NamedEffects.PlayEffectInChildren(effects.SceneObject, "hit");
        if (what == "is stopped") effects.StopEffect("hit");
        if (what == "is stopped soon") effects.StopEffectWithDelay("hit", 0.5f);
        if (what == "is killed") effects.KillEffect("hit");
        Step(1);
        // Read now, since Shown looks anew at each use. The readings are joined by a space, so a
        // part that is seen at first and then gone gives its name and a blank.
        var first = Shown;
        Step(2);
        Assert.Equal(shown, $"{first} {Shown}");
    }

    [Fact]
    public void PartsAreReadyAndAppearWhereTheyAreTold()
    {
        var effects = new SceneObject("unit").Add<NamedEffects>();
        effects.effects = [Effect("a")];
        effects.effects[0].components[0].locatorId = "hand";
        EffectPool.PrewarmEffects(effects, 1);
        var model = new SceneObject("model");
        var hand = new SceneObject("hand").Transform;
        hand.SetParent(model.Transform, false);
        hand.LocalPosition = new(5, 0, 0);
        // Links the locator hand to the object of that name in the model. The part then appears at
        // (5, 0, 0) plus the offset (0, 2, 0), which is (5, 2, 0).
        NamedEffects.SetupLocators(effects.SceneObject, model);
        effects.PlayEffectWithOffset("hit", new(0, 2, 0));
        Assert.Equal(new(5, 2, 0), SceneObject.FindAll<PoolableEffect>().Single().Transform.Position);
        Assert.Equal(("a", false), EffectPool.Last.First());
        var pool = EffectPool.GetInstance();
        Assert.Equal((1, 0, 1, 1), (Count("Prewarmed"), Count("Created - Total"), Count("Reused - Total"), Count("Active - Total")));
        // With the pool disabled, Get makes an object that counts as non poolable, and releasing
        // it is no return. The one still active is the prewarmed part played above.
        pool.IsDisabled = true;
        EffectPool.Release(EffectPool.Get(Template("a")));
        Assert.Equal((1, 1, 0), (Count("Created - Non Poolable"), Count("Active - Total"), Count("Returned - Total")));

        int Count(string what) => pool.Statistics.Single(it => it.Name == what).Count;
    }

    [Fact]
    public void WhoTeleportsIsHiddenInParts()
    {
        // The fade has the body alone. The cape goes to the control as an additional renderer,
        // which is switched off and on instead of faded.
        var (body, cape) = (new SceneObject("body").Add<MeshRenderer>(), new SceneObject("cape").Add<MeshRenderer>());
        var fade = body.SceneObject.Add<MeshAlphaAnimation>();
        fade.InitWithRenderers([body]);
        Assert.Equal((true, false), (fade.HasRenderer(body), fade.HasRenderer(cape)));
        var control = body.SceneObject.Add<TeleportEffectFadeControl>();
        control.Init(fade, [cape]);
        control.HideAdditionalRenderers(true);
        control.Run(control.WaitForFadeOut(0.2f));
        Step(0.4f);
        Assert.Equal((false, 0f), (cape.Enabled, fade.AlphaAmount));
        control.HideAdditionalRenderers(false);
        control.Run(control.WaitForFadeIn(0.2f));
        Step(0.4f);
        Assert.Equal((true, 1f), (cape.Enabled, fade.AlphaAmount));
        fade.DeactivateRenderers();
        Assert.False(body.SceneObject.ActiveSelf);
    }

    /// <summary>Two pictures of one place are one scene, which is there as long as somebody looks.</summary>
    [Fact]
    public void ASceneWithinAScreenIsThereForThoseWhoShowIt()
    {
        SceneObject template = new("Place");
        template.SetActive(false);
        var scene = template.Add<RenderTextureScene>();
        scene.RenderCamera = new SceneObject("Camera").Add<Camera>();
        scene.RenderCamera.Transform.SetParent(template.Transform, false);
        Art.MarkArt.Tile("Inspect").Transform.SetParent(template.Transform, false);
        RenderTextureSceneDisplay[] displays = [Show(), Show()];
        var manager = RenderTextureSceneManager.Instance;
        // 256 by 128 pixels of 4 bytes are 131072 bytes, or 128 kb, so the texture is counted once
        // for two displays.
        Assert.Equal(("RtSceneManager [128 kb]", 1), (manager.SceneObject.Name, SceneObject.FindAll<RenderTextureScene>().Length));
        Assert.Same(displays[0].TargetRawImage!.Texture, displays[1].TargetRawImage!.Texture);
        // From the world's middle to the end of what stands there.
        var shown = SceneObject.FindAll<RenderTextureScene>()[0];
        Assert.InRange(shown.CalculateWidthUsingBoundingBox() - shown.Transform.Position.X, 0.5f, 4);
        shown.CreateRT(64, 64, useDepth: true);
        // 64 by 64 pixels of 4 bytes make 16 kb, and depth adds 8 kb, or 2 bytes a pixel.
        Assert.Equal(24, shown.GetMemoryKb());
        // The other display still needs the scene, so it has to outlive this call; it goes when
        // the last display is hidden.
        displays[0].Show(false);
        Step(0.1f);
        Assert.Single(SceneObject.FindAll<RenderTextureScene>());
        displays[1].Show(false);
        Step(0.1f);
        Assert.Equal(("RtSceneManager [0 kb]", 0), (manager.SceneObject.Name, SceneObject.FindAll<RenderTextureScene>().Length));

        RenderTextureSceneDisplay Show()
        {
            var display = new SceneObject("Picture", typeof(RawImage)).Add<RenderTextureSceneDisplay>();
            (display.TargetRawImage, display.RenderTextureScenePrefab, display.RenderWidth, display.RenderHeight) = (display.Get<RawImage>(), template, 256, 128);
            display.Show(true);
            return display;
        }
    }

    [Fact]
    public void ACameraRestsWhileItsImageIsOutOfTheCanvas()
    {
        var canvas = new SceneObject("Canvas", typeof(Canvas));
        var image = Shape.New<RawImageRt>("Picture", "", canvas);
        image.RectTransform.SizeDelta = new(300, 200);
        var camera = new SceneObject("Camera").Add<Camera>();
        (image.RenderCamera, image.UseDynamicResolution, image.ResolutionScale, image.DisableCameraWhenOffscreen) = (camera, true, 0.5f, true);
        var sign = Shape.New<Image>("Sign", "", canvas);
        sign.SceneObject.Add<Follow2dIn2d>().TransformToFollow = image.RectTransform;
        Step(0.1f);
        image.CreateRT();
        Assert.Equal((150, 100, true), (camera.Target!.Width, camera.Target.Height, camera.Enabled));
        // Only its edge touches the canvas.
        image.RectTransform.AnchoredPosition = new((canvas.Get<Canvas>()!.RectTransform.Rect.Width + 300) / 2, 0);
        // On a canvas 540 wide, the image's centre would be at 420 and its left edge at 270,
        // exactly on the border. Touching counts as outside, while the 5 units of overlap made
        // next are enough to wake the camera.
        Step(0.1f);
        Assert.Equal((false, image.Transform.Position), (camera.Enabled, sign.Transform.Position));
        image.RectTransform.AnchoredPosition -= new Vector2(5, 0);
        Step(0.1f);
        Assert.True(camera.Enabled);
        image.SceneObject.SetActive(false);
        Assert.Equal((false, null, null), (camera.Enabled, camera.Target, image.Texture));
    }

    [Fact]
    public void ATextureIsRepeatedInItsOwnSize()
    {
        var image = Shape.New<RawImage>("Ground", "", new SceneObject("Canvas", typeof(Canvas)));
        (image.Texture, image.RectTransform.SizeDelta) = (new(128, 128), new(128, 128));
        image.SceneObject.Add<AdjustRawImageSettingsForTiling>();
        Step(0.1f);
        // The texture is 128 wide and high, so 512 by 256 holds it 4 times across and 2 times up.
        // Uv has to follow a size that changes after the component was added.
        image.RectTransform.SizeDelta = new(512, 256);
        Step(0.1f);
        Assert.Equal(new(0, 0, 4, 2), image.Uv);
    }

    [Fact]
    public void AFadeThatEndsAnotherBeginsAFrameLater()
    {
        var fade = new SceneObject("it").Add<FadeObject>();
        (fade.FadeInTimeline, fade.FadeOutTimeline) = (Lasting(1), Lasting(0.3f));
        var isGone = false;
        fade.FadeIn();
        Step(0.1f);
        // Ends the fade in at once but starts its own timeline in a later frame, so for this
        // moment neither plays. The callback waits until the 0.3 seconds are over.
        fade.FadeOut(() => isGone = true);
        Assert.Equal((false, false), (fade.FadeInTimeline.Playing, fade.FadeOutTimeline.Playing));
        Step(0.1f);
        Assert.True(fade.FadeOutTimeline.Playing && !isGone);
        Step(0.5f);
        Assert.True(isGone);

        static TimelinePlayer Lasting(float seconds)
        {
            var player = new SceneObject("Timeline").Add<TimelinePlayer>();
            player.Timeline = new() { Duration = seconds };
            return player;
        }
    }

    /// <summary>However long its particles live.</summary>
    [Fact]
    public void AnEffectFadesWithItsParticles()
    {
        var fire = new SceneObject("fire").Add<ParticleSystem>();
        (fire.SharedMaterial, fire.Life) = (Art.Materials.Glow, (5, 5));
        var isGone = false;
        Step(0.3f);
        fire.SceneObject.Add<FadeObjectFadeOverTime>().FadeOut(() => isGone = true);
        // The fade is over by then, while particles live 5 seconds. Alpha therefore has to reach
        // zero through the property block, with particles still there when the callback has run.
        Step(0.3f);
        Assert.Equal((true, 0f), (isGone, fire.Block[Shader.Id("_Alpha")]));
        Assert.True(fire.Count > 0);
    }

    /// <summary>
    /// Advances the world in frames of 0.05 seconds instead of one leap, because parts and fades
    /// begin and end from frame to frame. A remainder takes a whole frame: 0.12 gives three, so
    /// 0.15 seconds pass.
    /// </summary>
    private void Step(float seconds)
    {
        for (var time = 0f; time < seconds; time += 0.05f) _world.Step(0.05f);
    }
}
