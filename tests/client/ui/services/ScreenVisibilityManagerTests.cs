/*
 * Checks which registered screens a ScreenVisibilityManager lets be drawn. The first test takes
 * ScreenVisibility components on sorted canvases through showing and hiding, and reads the result
 * as one sign per screen. The second registers bare Elements, which record only whether rendering
 * was last enabled or disabled, and asks for all that is hidden to come back.
 */
using Engine;

namespace KalnClient.Tests;

public class ScreenVisibilityManagerTests
{
    [Fact]
    public void WhatAnOpaqueScreenCoversIsNotDrawnFromItsArrivalUntilItGoes()
    {
        using var world = new World(new(1080, 1920));
        var manager = new ScreenVisibilityManager(null);
        var (lowest, page, popup, front) = (New(0, OverlayType.Opaque), New(1, OverlayType.Opaque), New(2, OverlayType.Transparent), New(3, OverlayType.Opaque));
        page.ImmediatelyShow();
        popup.ImmediatelyShow();
        front.AnimateShow();
        // The signs stand for lowest, page, popup and front, in that order, with + for drawn. The
        // lowest has not been shown yet, and the front covers nothing while it is still arriving.
        Assert.Equal("-+++", Drawn());
        front.HandleFullyVisibleAnimationEvent();
        Assert.Equal("---+", Drawn());
        // Showing a screen beneath one that is fully visible must not get it drawn.
        lowest.ImmediatelyShow();
        Assert.Equal("---+", Drawn());
        // What the front covered is needed again as soon as it starts to leave. The lowest stays
        // undrawn because the opaque page covers it, while the transparent popup covers nothing.
        front.AnimateHide();
        Assert.Equal("-+++", Drawn());
        Assert.Equal(page.ToString(), manager.GetLastScreenRendered());

        string Drawn() => string.Concat(new[] { lowest, page, popup, front }.Select(it => it.RenderStatus == RenderStatus.Rendering ? '+' : '-'));

        ScreenVisibility New(int order, OverlayType type)
        {
            var canvas = new SceneObject("Screen", typeof(Canvas));
            canvas.Get<Canvas>()!.SortingOrder = order;
            var screen = canvas.Add<ScreenVisibility>();
            (screen.OverlayType, screen.GuiId) = (type, (GuiId)(order + 1));
            manager.Register(screen);
            return screen;
        }
    }

    /// <summary>Where only canvases are switched off, closed screens may have been left without theirs.</summary>
    [Theory, InlineData(true, 1), InlineData(false, 2)]
    public void AllThatIsHiddenForAWhileComesBackAtOnce(bool switchesObjects, int drawn)
    {
        using MemorySwitches switches = new(switchesObjects: switchesObjects);
        var manager = new ScreenVisibilityManager(null);
        // Both begin undrawn, so one counts only if the manager enabled it: 1 means the open one
        // alone, 2 the closed one as well.
        Element open = new(ScreenStatus.Enabled), closed = new(ScreenStatus.Disabled);
        manager.Register(open);
        manager.Register(closed);
        manager.ShowAllTemporarilyHidden();
        Assert.Equal((drawn, RenderStatus.Rendering), (new[] { open, closed }.Count(it => it.RenderStatus == RenderStatus.Rendering), open.RenderStatus));
    }

    private sealed class Element(ScreenStatus status) : ITemporarilyHideable
    {
        public RenderStatus RenderStatus { get; private set; } = RenderStatus.NotRendering;
        public ScreenStatus ScreenStatus => status;
        public bool ShouldDisableRenderingWhenBehindSomething => true;
        public void DisableRendering() => RenderStatus = RenderStatus.NotRendering;
        public void EnableRendering() => RenderStatus = RenderStatus.Rendering;
        public OverlayType GetOverlayType() => OverlayType.Transparent;
        public bool ShouldBlurBackground() => false;
        public GuiId GetGuiId() => GuiId.Unknown;
        public int SortingOrder() => 0;
    }
}
