/*
 * Draws small worlds with the real renderer and judges the pixels that come out. Shoot is the
 * common path: it prepares the screen, lets the caller build the scene, runs the window until a
 * given frame, captures the picture and quits. Add and Box place elements by plain numbers that
 * agree with the pixel indexes the tests read, so an expected colour can be worked out from the
 * boxes. The tests then compare single points, count bright pixels in a strip of rows, or compare
 * two whole pictures.
 */
using System.Numerics;
using Engine;

namespace Kaln.Tests;

/// <summary>Draws worlds in a real window under a virtual screen. With KALN_PICTURES set to a folder, the pictures stay there for the eye.</summary>
[Trait("Category", "Slow")]
public class CanvasPaintingTests
{
    /// <summary>
    /// Window.Run must come back before the picture can be used, and it is the FrameEnded handler
    /// that fills the picture and then quits the world. The scene is built before the first frame,
    /// so build can hook into the world's events as well.
    /// </summary>
    internal static Texture Shoot(string name, int width, int height, Action<World> build, int frames = 2)
    {
        using var screen = Screen.Prepare(new Size(width, height));
        using var world = new World(new(width, height));
        Texture? picture = null;
        world.FrameEnded += () =>
        {
            // With frames at 10 the handler returns while Clock.Frame is 9 and captures at 10.
            // Whatever a test changes step by step has to be finished by then.
            if (Clock.Frame < frames) return;
            picture = Display.Capture();
            world.Quit();
        };
        build(world);
        Window.Run(world, name, 1 / 30f);
        // An unset and an empty variable both skip the writing. The folder must exist already,
        // since WriteAllBytes makes none, and a second picture of the same name replaces the
        // first.
        if (Environment.GetEnvironmentVariable("KALN_PICTURES") is { Length: > 0 } folder) File.WriteAllBytes(Path.Combine(folder, name + ".png"), picture!.Encode());
        return picture!;
    }

    /// <summary>
    /// Anchors and pivot are all zero, so x and y are the distance between the parent's corner and
    /// the element's own corner, and SizeDelta is the whole size. A box at 20, 20 with a size of
    /// 100 thus covers the pixels 20 to 119 both ways.
    /// </summary>
    internal static T Add<T>(SceneObject parent, float x, float y, float width, float height) where T : Component
    {
        var it = new SceneObject(typeof(T).Name, typeof(RectTransform)).Add<T>();
        it.Transform.SetParent(parent.Transform, false);
        var r = it.RectTransform;
        (r.AnchorMin, r.AnchorMax, r.Pivot, r.AnchoredPosition, r.SizeDelta) = (default, default, default, new(x, y), new(width, height));
        return it;
    }

    internal static Image Box(SceneObject parent, float x, float y, float width, float height, Color color)
    {
        // A white sprite leaves the given colour as it is, which makes the expected pixel easy to
        // calculate.
        var it = Add<Image>(parent, x, y, width, height);
        (it.Sprite, it.Color) = (Sprite.White, color);
        return it;
    }

    [Fact]
    public void GraphicsLieOverEachOtherWhereTheirCanvasesPutThem()
    {
        // Elements added later lie over earlier ones. At 100, 100 the half transparent green
        // covers the red box: half of 1 red and half of 1 green give 0.5, 0.5, 0.
        Color red = new(1, 0, 0), green = new(0, 1, 0), blue = new(0, 0, 1), white = Color.White;
        var grey = Shader.Define("Test/Grey", 3000, ("_Lumins", 1f), ("_Color", white));
        var picture = Shoot("canvas", 400, 300, _ =>
        {
            var canvas = new SceneObject("Canvas").Add<Canvas>().SceneObject;
            Box(canvas, 0, 0, 400, 300, new(0.1f, 0.12f, 0.2f));
            Box(canvas, 20, 20, 100, 100, red);
            Box(canvas, 60, 60, 100, 100, green.WithAlpha(0.5f));
            // The mask shows x from 200 to 259 and y from 20 to 79. The blue box inside it starts
            // 20 further out, at 180, 0, so 205, 25 is blue, while 190, 25 and 205, 90 lie on the
            // box but outside the mask.
            var mask = Add<RectMask>(canvas, 200, 20, 60, 60);
            Box(mask.SceneObject, -20, -20, 50, 200, blue);
            Box(mask.SceneObject, 40, 40, 30, 30, red).Transform.LocalAngles = new(0, 0, 45);
            var group = Add<CanvasGroup>(canvas, 300, 20, 60, 60);
            group.Alpha = 0;
            Box(group.SceneObject, 0, 0, 60, 60, white);
            Box(canvas, 300, 100, 60, 60, red).Material = new Material(grey);
            var label = Add<TextLabel>(canvas, 20, 200, 360, 80);
            (label.Text, label.FontSize, label.Alignment) = ("Rows of <b>letters</b>, crisp at any size", 30, Align.MiddleCenter);
        });
        var pixels = picture.Read();
        Color At(int x, int y) => pixels[y * 400 + x];
        // The distance is taken over all four channels together. 0.02 is about 5 steps of 255,
        // enough for rounding but not for a wrong colour.
        void Is(Color expected, int x, int y) => Assert.True(((Vector4)At(x, y) - (Vector4)expected).Length() < 0.02f, $"{x}, {y}: {At(x, y)} instead of {expected}");
        Color back = At(5, 5);
        Is(new(0.1f, 0.12f, 0.2f), 5, 5);
        Is(red, 30, 30);
        Is(new(0.5f, 0.5f, 0), 100, 100);
        Is(blue, 205, 25);
        Is(back, 190, 25);                   // the mask cuts off
        Is(back, 205, 90);
        Is(back, 330, 50);                   // a group without alpha shows nothing
        // This box is red but drawn with the grey shader, so red and green must come out alike.
        // The background would fail twice: its red is 0.1, and its green differs from that by
        // 0.02.
        Assert.True(At(330, 130) is { R: > 0.2f } g && MathF.Abs(g.R - g.G) < 0.01f);
        // The second argument of Range is a count: 80 rows of 400 pixels from row 200 on, just
        // where the label lies. The lower bound notices missing letters, the upper one a strip of
        // 32000 pixels that is filled instead of written on.
        var ink = Enumerable.Range(200 * 400, 80 * 400).Count(i => pixels[i].G > 0.8f);
        Assert.InRange(ink, 1200, 6000);
    }

    [Fact]
    public void WhatIsTypedShowsInABarAtTheLowerEdge()
    {
        var picture = Shoot("entry", 540, 960, _ =>
        {
            ScreenKeyboard.Open("Ald");
            Devices.Simulate("ery");
        });
        var pixels = picture.Read();
        // Counts bright pixels from row from up to, but without, row to. The bar must keep to the
        // first 76 rows; rows 76 to 79 are not judged, and from 80 on nothing bright may show.
        float Ink(int from, int to) => pixels[(from * 540)..(to * 540)].Count(c => c.G > 0.8f);
        Assert.InRange(Ink(0, 76), 200, 5000);
        Assert.Equal(0, Ink(80, 960));
    }

    /// <summary>Only what has changed is drawn again, which must not be seen: with a scene below or without one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMenuThatChangedLooksAsIfItHadBeenDrawnAtOnce(bool hasScene)
    {
        // One menu takes six steps one after another, the other goes straight to step 6. Both end
        // in the same state, so a difference in the pictures comes from the way there.
        var (changed, atOnce) = (Menu("changed", 1, 2, 3, 4, 5, 6), Menu("atonce", 6));
        Assert.DoesNotContain(changed.Zip(atOnce), pair => ((Vector4)pair.First - (Vector4)pair.Second).Length() > 0.02f);

        Color[] Menu(string name, params int[] steps) => Shoot($"{name}{hasScene}", 300, 200, world =>
        {
            if (hasScene) new SceneObject("Camera").Add<Camera>().Background = new(0.3f, 0.1f, 0.1f);
            var canvas = new SceneObject("Canvas").Add<Canvas>().SceneObject;
            var ground = Box(canvas, 10, 10, 280, 180, new(0.1f, 0.12f, 0.2f, 0.8f));
            var (a, b, c) = (Box(canvas, 20, 20, 80, 80, new(1, 0, 0)), Box(canvas, 60, 60, 80, 80, new(0, 1, 0, 0.5f)), Box(canvas, 200, 20, 60, 60, new(0, 0, 1)));
            var label = Add<TextLabel>(canvas, 20, 150, 260, 40);
            (label.Text, label.FontSize) = ("1", 30);
            var at = 0;
            world.BeforeRender += () =>
            {
                // One step is taken each time the event fires, from frame 2 on. At one call a
                // frame, step 6 falls on frame 7, ahead of the picture at frame 10.
                if (at >= steps.Length || Clock.Frame < 2) return;
                var step = steps[at++];
                // The conditions add up: step 6 meets all six of them, which is how the short run
                // catches up in a single call.
                if (step >= 1) label.Text = "12 of 40";
                if (step >= 2) a.RectTransform.AnchoredPosition = new(30, 40);
                if (step >= 3) a.Transform.SiblingIndex = int.MaxValue;
                if (step >= 4) c.SceneObject.SetActive(false);
                if (step >= 5) b.Color = new(1, 1, 0, 0.4f);
                if (step >= 6) ground.RectTransform.SizeDelta = new(250, 170);
            };
        }, frames: 10).Read();
    }
}
