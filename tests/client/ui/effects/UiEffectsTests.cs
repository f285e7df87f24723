/*
 * Runs small visual effects in a simulated world and checks what they leave behind: materials,
 * positions, scales, alpha and the callbacks they made. A test sets up its objects, starts an
 * effect, moves time on and compares the state part-way or at the end. Time passes only through
 * the world, either with Wait or with the Step helper at the end, which goes in ticks of 0.1
 * seconds. xUnit creates a new instance for each case, so the world is there before the objects
 * and is disposed after the case, and no state passes from one case to the next.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class UiEffectsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Images are used again for other things, whose own material must not be lost.</summary>
    [Theory]
    [InlineData("ends")]
    [InlineData("is hidden")]
    [InlineData("is stopped")]
    [InlineData("began by itself")]
    public void LightThatRunsOverAnImageLeavesItAsItWas(string how)
    {
        var image = new SceneObject("Picture").Add<Image>();
        image.Transform.SetParent(new SceneObject("Canvas", typeof(Canvas)).Transform, false);
        image.Material = Materials.Grey;
        var sheen = image.SceneObject.Add<UiEffectsSheen>();
        (sheen.TargetImage, sheen.Delay, sheen.PlayOnAwake) = (image, 0.2f, how == "began by itself");
        if (!sheen.PlayOnAwake) sheen.PlayOnce(0.2f);
        Step(0.1f);
        Assert.Same(Materials.Grey, image.Material);
        // Together with the first tick this makes 0.4 seconds, past the delay of 0.2, so the
        // effect's own material must be in place now.
        Step(0.3f);
        Assert.NotSame(Materials.Grey, image.Material);
        if (how == "is hidden") image.SceneObject.SetActive(false);
        if (how == "is stopped") sheen.Stop();
        // Left alone, the effect gets a full second to run out. Hidden or stopped, it has to give
        // the material back within a single tick.
        Step(how is "ends" or "began by itself" ? 1 : 0.1f);
        Assert.Same(Materials.Grey, image.Material);
    }

    /// <summary>Half a second is shaken; it was made at 3.</summary>
    [Theory]
    [InlineData("begins", true), InlineData("has ended by itself", false), InlineData("is stopped", false)]
    public void WhatIsShakenStandsWhereItWasMade(string when, bool isElsewhere)
    {
        var it = new SceneObject("Thing");
        it.Transform.Position = new(3, 0, 0);
        var shake = it.Add<OffsetShake>();
        (shake.MinOffsetX, shake.MaxOffsetX) = (1, 2);
        // Stopping before anything was shaken must not move the thing, or the place it returns to
        // would be wrong in the cases below.
        shake.StopShake();
        shake.StartShake();
        Step(when == "has ended by itself" ? 1 : 0.1f);
        if (when == "is stopped") shake.StopShake();
        // An offset of 1 to 2 from x = 3 lies well beyond 3.1, and a thing that is back at 3 lies
        // below it.
        Assert.Equal(isElsewhere, it.Transform.Position.X > 3.1f);
    }

    /// <summary>Over a second, after another one.</summary>
    [Theory]
    [InlineData(0, 100, 3, "0 … 100 started done")]
    [InlineData(10, 0, 3, "10 … 0 started done")]
    [InlineData(7, 7, 3, "7 … 7 started done")]
    [InlineData(50_000_000, 50_000_040, 3, "50000000 … 50000040 started done")]
    [InlineData(0, 100, 0.5f, "0 … 0")]
    [InlineData(0, 100, 1.5f, "0 … 50 started")]
    public void NumbersCountEvenlyUntilTheyAreThereOrCancelled(int from, int to, float cancelledAfter, string expected)
    {
        var (told, values) = ("", new List<float>());
        using var count = VaskUIUtils.CountUp(new SceneObject("Bar").Add<Image>(), from, to, 1, 1, () => told += " started", values.Add, () => told += " done");
        _world.Wait(cancelledAfter);
        count.Cancel();
        // Time goes on after the cancel, so a value or callback that still came would show up in
        // the lists compared below.
        _world.Wait(2);
        // The last value is rounded to tens unless it is exactly the target. Cancelled at 1.5
        // seconds, the count is half a second in and gives 50 even if a frame shifts it a little.
        // Near 50 million neighbouring floats are 4 apart, and both ends there are multiples of 4,
        // so the exact comparison holds.
        Assert.Equal(expected, $"{(int)values[0]} … {(int)(values[^1] == to ? to : MathF.Round(values[^1] / 10) * 10)}{told}");
        // Sorting must change nothing, which means the count never turns back. Equal ends take the
        // descending branch, where repeated values pass as well.
        Assert.Equal(from < to ? values.Order() : values.OrderDescending(), values);
    }

    /// <summary>Each effect takes a second.</summary>
    [Theory]
    [InlineData(false, 1.5f, 2)]
    [InlineData(true, 1.5f, 1)]
    [InlineData(true, 2.5f, 2)]
    public void EffectsThatBelongTogetherPlayAtOnceOrOneAfterTheOther(bool inSequence, float seconds, int over)
    {
        var sequence = new SceneObject("Effects", typeof(RectTransform)).Add<UiEffectsSequence>();
        var ends = 0;
        for (var i = 0; i < 2; i++)
        {
            var effect = new SceneObject("Effect", typeof(RectTransform)).Add<UiTweenAnimation>();
            effect.tweenConfigChain.Add([new() { target = new(2) }]);
            effect.SetOnComplete(() => ends++);
            sequence.UiEffectsSequenceElements.Add(effect);
        }
        sequence.PlayInSequence = inSequence;
        sequence.Play();
        _world.Wait(seconds);
        // After 1.5 seconds both have ended if they began together, but only the first if they
        // take turns; the second then needs until 2 seconds.
        Assert.Equal(over, ends);
        sequence.Stop();
        // The tweens aim at 2, so a scale of 1 shows that Stop resets effects that have ended as
        // well as one that is half-way.
        Assert.All(sequence.UiEffectsSequenceElements, effect => Assert.Equal(1, effect.Transform.LocalScale.X));
    }

    /// <summary>Each takes a second, and a second call doesn't begin anew.</summary>
    [Fact]
    public void BlackComesAndGoes()
    {
        var (black, content) = (new SceneObject("Black").Add<Image>(), new SceneObject("Content"));
        var movie = black.SceneObject.Add<MovieOverlay>();
        (black.Color, movie.fullBlack, movie.content) = (Color.Black.WithAlpha(0), black, content);
        movie.FadeToBlack();
        _world.Wait(0.5f);
        Assert.Equal(0.5f, black.Color.A, 0.1f);
        // This call comes half-way. The black must be full 1.1 seconds after the first call; a
        // fade that began anew would only have reached about 0.6.
        movie.FadeToBlack();
        _world.Wait(0.6f);
        Assert.Equal((1, true, true), (black.Color.A, movie.IsBlack, movie.Idling));

        // What lies behind comes before the content, which waits for its turn.
        movie.FadeIn();
        _world.Wait(0.5f);
        movie.FadeAway();
        _world.Wait(0.6f);
        // FadeIn was 1.1 seconds ago but FadeAway only 0.6, so the overlay is between its states:
        // no longer black, not yet done, and the content is still off.
        Assert.Equal((false, false, false), (content.ActiveSelf, movie.IsDone, movie.IsBlack));
        _world.Wait(0.6f);
        Assert.Equal((0, true, false), (black.Color.A, movie.IsDone, movie.Idling));
    }

    [Fact]
    public void StepsThatAreGivenToSomethingHiddenBeginWhenItIsSeen()
    {
        var (place, steps) = (new SceneObject("Place"), 0);
        var wrapper = place.Add<AutomaticallyResumingCoroutine>();
        place.SetActive(false);
        wrapper.StartWrappedCoroutine(Count());
        Step(0.1f);
        Assert.Equal(0, steps);
        place.SetActive(true);
        Step(0.1f);
        Assert.NotEqual(0, steps);

        IEnumerator Count()
        {
            // The first advance stops at the yield and leaves steps at 0; only the next one raises
            // it. One tick after the place is shown, a count above 0 means the routine was both
            // begun and resumed.
            for (; ; steps++) yield return null;
        }
    }

    /// <summary>In a window of 540 to 960, before a rectangle of 300 to 100 whose usual size is 100.</summary>
    [Theory]
    [InlineData(ScaleTransformWithRect2.Axis.Smallest, 1, 1)]
    [InlineData(ScaleTransformWithRect2.Axis.Largest, 3, 3)]
    [InlineData(ScaleTransformWithRect2.Axis.Width, 3, 7)]
    [InlineData(ScaleTransformWithRect2.Axis.Height, 7, 1)]
    [InlineData(ScaleTransformWithRect2.Axis.SmallestWithAspect, 0.5f, 0.5f)]
    [InlineData(ScaleTransformWithRect2.Axis.LargestWithAspect, 3, 3)]
    public void WhatStandsBeforeARectangleIsAsLargeAsItsSide(ScaleTransformWithRect2.Axis axis, float width, float height)
    {
        // The starting scale of 7 reveals a side that is left alone: Width sets x to 300 / 100 = 3
        // and keeps y at 7, Height sets y to 100 / 100 = 1 and keeps x at 7.
        var (source, target) = (new SceneObject("Frame", typeof(RectTransform)).Transform, new SceneObject("Thing", typeof(RectTransform)).Transform);
        (((RectTransform)source).SizeDelta, ((RectTransform)target).SizeDelta, target.LocalScale) = (new(300, 100), new(50, 100), new(7));
        var scale = target.SceneObject.Add<ScaleTransformWithRect2>();
        (scale.sourceRect, scale.targetTransform, scale.referenceSize, scale.followAxis) = ((RectTransform)source, target, 100, axis);
        Step(0.1f);
        Assert.Equal((width, height), (target.LocalScale.X, target.LocalScale.Y));
    }

    /// <summary>A content of 10 for 640 to 1136 in a window that is as much narrower as 540 to 960 is.</summary>
    [Theory]
    [InlineData(false, 640, 17.78f, 1)]
    [InlineData(true, 320, 35.5f, 0.5f)]
    [InlineData(false, 320, 35.5f, 1)]
    public void ACameraSeesAllOfItsContent(bool clip, float targetWidth, float size, float shown)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        var fitter = camera.SceneObject.Add<CameraContentFitter>();
        (fitter.clip, fitter.targetWidth) = (clip, targetWidth);
        Step(0.1f);
        // A width of 10 in this window needs 10 * 960 / 540 = 17.78. A target width of 320, half
        // of 640, doubles that, and with clip the viewport shrinks to the same half.
        Assert.Equal(size, camera.Size, 0.1f);
        Assert.Equal(shown, camera.Viewport.Width, 0.01f);
        fitter.SetContentSize(10, scaleGrid: false);
        // The new size applies at once, without a tick, and is the same in all three cases,
        // whatever clip and targetWidth are.
        Assert.Equal(14.1f, camera.Size);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(0.5f, 0.5f)]
    public void AWaitCanEndEarly(float enough, float seconds)
    {
        var began = Clock.Now;
        // An enough of 0 makes the condition never true, so the full second counts. With 0.5 the
        // wait must still hold at 0.4 seconds and be over at 0.6.
        var wait = new WaitForSecondsSkippable(1, () => enough > 0 && Clock.Now - began >= enough);
        _world.Wait(seconds - 0.1f);
        Assert.True(wait.KeepWaiting);
        _world.Wait(0.2f);
        Assert.False(wait.KeepWaiting);
    }

    [Fact]
    public void AWaitIsOverForWhoeverHurries()
    {
        var told = 0;
        FastForwardController fastForward = new() { onFastForward = () => told++ };
        var wait = new WaitForSecondsSkippable(1, fastForward);
        // No time passes in this loop, so only the controller can end the wait. Either flag is
        // enough, and the two hurried rounds tell once each while the first tells nothing.
        foreach (var (hurries, isOverridden) in ((bool, bool)[])[(false, false), (true, false), (false, true)])
        {
            (fastForward.fastForward, fastForward.overrideFastForward) = (hurries, isOverridden);
            Assert.Equal(!hurries && !isOverridden, wait.KeepWaiting);
        }
        Assert.Equal(2, told);
    }

    [Fact]
    public void WhatFadesOutIsSwitchedOffUnlessItHasToStayOn()
    {
        var groups = new[] { new SceneObject("Off").Add<FadingCanvasGroup>(), new SceneObject("On").Add<NotDisablingFadingCanvasGroup>() };
        foreach (var group in groups)
        {
            // The content is an object of its own, so switching it off does not switch off the
            // component that fades it.
            group.canvasGroup = new SceneObject("Content").Add<CanvasGroup>();
            group.FadeIn();
        }
        // The fade in has to be over first, so that the fade out starts from a settled state.
        _world.Wait(1);
        foreach (var group in groups) group.FadeOut();
        _world.Wait(1);
        Assert.Equal([(false, 0), (true, 0)], groups.Select(group => (group.canvasGroup.SceneObject.ActiveSelf, group.canvasGroup.Alpha)));
    }

    [Fact]
    public void ImagesWithTheSameMaterialShareOneWithoutColours()
    {
        var images = Enumerable.Range(0, 3).Select(_ => new SceneObject("Picture", typeof(RectTransform)).Add<Image>()).ToArray();
        var own = new Material(Materials.Grey.Shader);
        own.Set(Shader.Id("_Lumins"), 0f);
        (images[0].Material, images[1].Material, images[2].Material) = (own, own, Materials.Sheen);
        var scalers = images.Select(image =>
        {
            var scaler = image.SceneObject.Add<CustomUIShaderGreyScaler>();
            scaler.Image = image;
            scaler.SetGreyScale(true);
            return scaler;
        }).ToArray();
        // Grey is set on a copy: the image reads 1 while its own material keeps 0. Writing to the
        // shared material would also colour other images that use it.
        Assert.Equal((1, 0), (images[0].Material!.Get<float>(Shader.Id("_Lumins")), own.Get<float>(Shader.Id("_Lumins"))));
        Assert.Same(images[0].Material, images[1].Material);
        Assert.Same(Materials.Sheen, images[2].Material);
        scalers[0].SetGreyScale(false);
        // Image 1 is still grey here, so giving image 0 its own material back must not depend on
        // the others that share the copy.
        Assert.Same(own, images[0].Material);

        // A whole widget, whose last picture has nothing but its own look.
        var widget = new SceneObject("Widget", typeof(RectTransform));
        // Without its scaler the third image enters the widget as a plain one. The first round
        // also starts from mixed states, as image 0 is back to normal and image 1 is still grey.
        EngineObject.DestroyNow(scalers[2]);
        foreach (var image in images) image.Transform.SetParent(widget.Transform, false);
        foreach (var isGrey in new[] { true, false })
        {
            widget.ShowAllChildrenAsGreySlow(isGrey);
            Assert.All(images[..2], image => Assert.Equal(isGrey ? 1 : 0, image.Material!.Get<float>(Shader.Id("_Lumins"))));
            Assert.Same(Materials.Sheen, images[2].Material);
        }
    }

    /// <summary>Without a graphics card the place itself stands still, and nothing moves before somebody has pointed at something.</summary>
    [Fact]
    public void HeroesBehindAPageTurnTowardsThePointer()
    {
        var hero = new SceneObject("Hero").Add<ParallaxingRotation>().Transform;
        var camera = new SceneObject("Camera").Add<ParallaxingCamera>();
        // Where nobody can ask the settings, what they may keep still does not move.
        var still = new SceneObject("Still").Add<ParallaxingRotation>();
        still.IsSacrilegious = true;
        // Turned by 180 degrees, the hero faces the camera at z = -18, so its forward x is 0 until
        // it turns aside.
        hero.LocalAngles = new(0, 180, 0);
        camera.Look(new(0, 3, -18), new(0, 3, 0));
        Step(1);
        Assert.Equal(0, hero.Forward.X, 0.001f);
        // The window is 540 wide, so 540 is its right edge, 0 its left edge and 270 the middle,
        // where the hero must look straight ahead again.
        Point(540);
        Assert.InRange(hero.Forward.X, 0.1f, 0.3f);
        Assert.Equal(Quaternion.Identity, still.Transform.LocalRotation);
        Point(0);
        Assert.InRange(hero.Forward.X, -0.3f, -0.1f);
        Point(270);
        Assert.Equal(0, hero.Forward.X, 0.01f);
        Assert.Equal(new(0, 3, -18), camera.Transform.Position);

        void Point(float x)
        {
            Devices.Simulate(new Finger(0, new(x, 480), TouchPhase.Began));
            // The finger stays down for 40 ticks so that the turn can settle. The world does not
            // advance after the release, so the checks see the pose reached while pointing.
            Step(4);
            Devices.Simulate(new Finger(0, new(x, 480), TouchPhase.Ended));
        }
    }

    [Fact]
    public void SignsFillByWholeStepsAndJumpWithEach()
    {
        var image = Pieces.Sign("star", "gold", new SceneObject("Canvas", typeof(Canvas)), 90);
        var (own, sign) = (image.Material, image.SceneObject.Add<RadialFillupImage>());
        Assert.Equal(0, image.Material!.Get<float>(Shader.Id("_FillupAmount")));
        // The rounds build on each other. With steps of 0.25, a fraction of 0.3 fills one step and
        // 0.6 fills two; 0.55 still fills two, so nothing jumps.
        foreach (var (fraction, filled, jumps) in ((float, float, bool)[])[(0.3f, 0.25f, true), (0.6f, 0.5f, true), (0.55f, 0.5f, false)])
        {
            sign.SetFill(fraction, 0.25f);
            var material = image.Material;
            // Short enough to catch the jump and its highlight under way; the second at the end of
            // the round lets the sign come to rest before the next.
            _world.Wait(0.04f);
            Assert.Equal((jumps, jumps), (sign.Transform.LocalScale.X != 1, material!.Has(Shader.Id("_HighlightColor"))));
            if (!jumps) Assert.Equal(filled, material.Get<float>(Shader.Id("_FillupAmount")));
            _world.Wait(1);
        }
        // 0.2 is less than one step, so nothing is filled and the sign turns grey. Once filled
        // completely, it wears its own material again.
        sign.SetFill(0.2f, 0.25f);
        Assert.Same(Art.Materials.Grey, image.Material);
        sign.SetFillOverTime(0, 1, 2);
        _world.Wait(3);
        Assert.Same(own, image.Material);
    }

    /// <summary>Popups are filled before they are seen.</summary>
    [Fact]
    public void TheNextTokenIsOnItsWayAsSoonAsItIsSeen()
    {
        SceneObject popup = new("Popup", typeof(Canvas));
        popup.SetActive(false);
        var tokens = StaminaTokensWidget.Create(popup, 900, new PvpTokenWidgetVisuals());
        // 50 of the 100 seconds for the next token have passed, so its sign is partly filled.
        // Questions not listed here are answered with null.
        tokens.Init(Answers.Create<IAbstractStaminaProgression>((question, _) => question switch
        {
            nameof(IAbstractStaminaProgression.IsRegenerating) => true, nameof(IAbstractStaminaProgression.GetConfiguredStaminaRegenerationTime) => 100,
            nameof(IAbstractStaminaProgression.TimeCurrentIncreaseStarted) or nameof(IAbstractStaminaProgression.TimeUntilNextIncrease) => TimeSpan.FromSeconds(50),
            nameof(IAbstractStaminaProgression.GetConfiguredStaminaRegenerationTimeLeft) => TimeSpan.FromDays(1), _ => null,
        }), null);
        tokens.Show();
        popup.SetActive(true);
        // A single step must do: the fill was requested while the popup was inactive and has to
        // show as soon as it is active.
        _world.Step();
        Assert.NotSame(Art.Materials.Grey, tokens.GetInChildren<RadialFillupImage>()[0].Get<Image>()!.Material);
    }

    [Fact]
    public void ImagesFadeFromWhereTheyAre()
    {
        var image = new SceneObject("Image").Add<Image>();
        image.Color = Color.White.WithAlpha(0.5f);
        var fade = image.SceneObject.Add<FadeImage>();
        (fade.UseOriginalAlphaColor, fade.FadeTime) = (true, 1);
        fade.StopCurrentFade(false);
        // Set again so that the fade starts at 0.5 whatever the stop left behind; half a second
        // later 0.25 is expected.
        image.Color = Color.White.WithAlpha(0.5f);
        var told = 0;
        fade.FadeOut(() => told++);
        _world.Wait(0.5f);
        Assert.Equal(0.25f, image.Color.A, 0.05f);
        // FadeIn breaks off the fade out, starts from 0 at once and ends at the given 0.8. Only
        // its own callback is made, so told ends at 1, not 2.
        fade.FadeIn(0.8f, () => told++);
        Assert.Equal(0, image.Color.A);
        _world.Wait(1.1f);
        Assert.Equal((0.8f, 1), (image.Color.A, told));
    }

    [Fact]
    public void ElementsLeaveDownwardsAndAreHomeAgain()
    {
        var list = new SceneObject("List", typeof(RectTransform)).Add<SlideUIElements>();
        for (var i = 0; i < 3; i++)
        {
            list.RectTransforms.Add(Shape.New<RectTransform>($"{i}", "", list));
            list.RectTransforms[i].AnchoredPosition = new(i, 7);
        }
        list.SlideIn();
        // SlideIn moves the elements to their start at once: 300 above their place at 7, and 30
        // more for each one further down the list.
        Assert.Equal([307, 337, 367], list.RectTransforms.Select(it => it.AnchoredPosition.Y));
        list.SlideOut();
        _world.Wait(0.4f);
        Assert.All(list.RectTransforms, it => Assert.True(it.AnchoredPosition.Y < -200));
        _world.Wait(0.3f);
        // Home is the 7 from before SlideIn, not the raised start, so the list can be used again
        // after it has left.
        Assert.All(list.RectTransforms, it => Assert.Equal(7, it.AnchoredPosition.Y));
    }

    [Fact]
    public void WhoGoesToATargetFollowsIt()
    {
        var (it, target) = (new SceneObject("It").Add<AnimatePosition>(), new SceneObject("Target").Transform);
        target.Position = new(10, 0, 0);
        it.SetTarget(target);
        (it.AnimatedPositionPercentage, target.Position) = (new(0.5f, 2, 0), new(20, 4, 0));
        _world.Wait(0.1f);
        // x is half-way between 10, where the target stood when it was set, and 20, where it is
        // now. The share of 2 for y counts as 1, which gives 4 and not 8.
        Assert.Equal(new(15, 4, 0), it.Transform.Position);
        it.FastForward();
        // FastForward ends at the target's present place and switches the component off.
        Assert.Equal((new(20, 4, 0), false), (it.Transform.Position, it.Enabled));
    }

    /// <summary>What comes to a poster later, such as an offer that is laid out then, stands where the others do.</summary>
    [Fact]
    public void FiguresOnPostersMoveLessThanTheirGround()
    {
        var list = new SceneObject("Canvas", typeof(Canvas)).Transform;
        var poster = Shape.New<RectTransform>("Poster", "", Shape.New<RectTransform>("Content", "", list));
        poster.SceneObject.Add<ParallaxScroll>();
        var early = Shape.New<ParallaxingTransform>("Early", "", poster);
        Step(0.1f);
        poster.AnchoredPosition = new(200, 0);
        Step(0.1f);
        var late = Shape.New<ParallaxingTransform>("Late", "", poster);
        Step(0.1f);
        // The figures go back by 0.35 of the poster's 200, which is 70, and so move 130 in all.
        // The late one gets the same shift although the poster had moved before it came.
        Assert.Equal((-70, -70), (early.RectTransform.AnchoredPosition.X, late.RectTransform.AnchoredPosition.X));
        // Only the component is destroyed. Its object stays, is found by name below and keeps its
        // -70, while the other figure returns to 0 with the poster.
        EngineObject.Destroy(early);
        Step(0.1f);
        poster.AnchoredPosition = default;
        Step(0.1f);
        Assert.Equal((-70, 0), (((RectTransform)poster.First(it => it.SceneObject.Name == "Early")).AnchoredPosition.X, late.RectTransform.AnchoredPosition.X));
    }

    [Fact]
    public void WhatHasDepthMovesWithTheListOfItsPage()
    {
        var page = Shape.New<RectTransform>("Page", "", Shape.New<RectTransform>("Pages", "", new SceneObject("Canvas", typeof(Canvas))));
        var list = Shape.New<ScrollRect>("List", "", page);
        list.Content = Shape.New<RectTransform>("Content", "", list);
        page.SceneObject.Add<ParallaxScroll>();
        var hill = Shape.New<ParallaxingTransform>("Hill", "", page);
        Step(0.1f);
        (list.Enabled, list.Content.AnchoredPosition) = (false, new(0, 4000));
        Step(0.1f);
        Assert.Equal(-1400, hill.RectTransform.AnchoredPosition.Y);
    }

    /// <summary>Each moves something by its own way, and offsets count from where it was.</summary>
    [Fact]
    public void ShortTweensEndWhereTheyShould()
    {
        Vector3 by = new(2, 0, 0);
        var (parent, it) = (new SceneObject("Parent").Transform, new SceneObject("Thing").Transform);
        it.SetParent(parent, false);
        parent.LocalPosition = by;
        it.positionTo(0.1f, by, isRelative: true);
        it.localRotationTo(0.1f, new(0, 0, 90));
        Step(0.3f);
        // The offset counts from the world position: from 2 to 4, which is 2 within a parent that
        // stands at 2. Taken as a target in the world, it would give 0.
        Assert.Equal((by, 90), (it.LocalPosition, MathF.Round(it.LocalAngles.Z)));
        it.localPositionFrom(0.2f, by, isRelative: true);
        // A tween "from" jumps to the offset place at once, here 4, and then runs back to the 2
        // where the thing was.
        Assert.Equal(2 * by, it.LocalPosition);
        Step(0.4f);
        Assert.Equal(by, it.LocalPosition);
        var timeline = it.SceneObject.Add<TimelinePlayer>();
        // The clip begins at 1 and reaches past the duration of 1.5, so the first frame lies
        // outside it and the last frame inside.
        ActiveTrack track = new() { Name = "Late", Clips = { (1, 2) } };
        SceneObject late = new("Late");
        timeline.Timeline = new() { Duration = 1.5, Tracks = { track } };
        timeline.SetBinding(track, late);
        timeline.EvaluateFirstFrameAndStop();
        Assert.False(late.ActiveSelf);
        timeline.EvaluateLastFrameAndStop();
        Assert.True(late.ActiveSelf);
    }

    /// <summary>
    /// Moves the world on in ticks of 0.1 seconds; a shorter span still costs a whole tick. The
    /// limit is 0.01 and not 0 because subtracting floats leaves a rest: 0.3 is about 0.00000001
    /// after three ticks, which would otherwise cause a fourth.
    /// </summary>
    private void Step(float seconds)
    {
        for (; seconds > 0.01f; seconds -= 0.1f) _world.Step(0.1f);
    }
}
