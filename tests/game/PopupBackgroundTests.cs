using Engine;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class PopupBackgroundTests
{
    /// <summary>A page that opens together with its popup was not drawn yet. What opens later lies before a picture of both, which goes with it.</summary>
    [Fact]
    public void ABlurredPictureTakesThePlaceOfWhatLiesBehindAPopup()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        PerWorld<Camera.Hand>.Current.Render = static (_, _) => { };
        var menus = new QuestsPage().Begin("New");
        var (question, message) = (menus.messagePopup.Get()!, menus.genericMessagePopup.Get()!);
        question.Show("First", cancel: true, okCallback: () => question.Show("Next"));
        Wait();
        Assert.Null(Picture());
        Assert.Equal(RenderStatus.Rendering, question.RenderStatus);
        menus.viewCommandExecutor.ShowSimpleMessagePopup("UI/NotAvailable");
        Wait();
        Assert.NotNull(Picture());
        Assert.Equal((RenderStatus.NotRendering, RenderStatus.Rendering), (question.RenderStatus, message.RenderStatus));
        message.AnimateHide();
        Wait();
        Assert.Null(Picture());
        Assert.Equal(RenderStatus.Rendering, question.RenderStatus);

        // The popup that makes way for the next one is not seen behind it.
        question.AnimateHide();
        Wait();
        question.Show("First", cancel: true, okCallback: () => question.Show("Next"));
        Wait();
        var picture = Picture();
        question.OnOk();
        Wait();
        Assert.NotNull(picture);
        Assert.Same(picture, Picture());

        // Whoever fades out takes it along.
        var background = SceneObject.FindAll<BlurredBackground>()[0];
        background.HideCurrentBlurredBackgroundAnimated(2, Ease.Linear);
        Wait();
        Assert.InRange(background.Get<CanvasGroup>()!.Alpha, 0.4f, 0.6f);
        Wait();
        Wait();
        Assert.False(background.SceneObject.ActiveSelf);

        // Who waits for an answer doesn't wait longer because something is told meanwhile.
        question.AnimateHide();
        Wait();
        var isOver = false;
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/NotAvailable", 1.5f, () => isOver = true);
        Wait();
        message.AnimateShow();
        Wait();
        Assert.Equal((RenderStatus.Rendering, RenderStatus.NotRendering, true), (menus.loadingPopup.Get()!.RenderStatus, message.RenderStatus, isOver));

        Texture? Picture() => SceneObject.FindAll<BlurredBackground>() is [{ ScreenStatus: ScreenStatus.Enabled } it] ? it.GetInChildren<RawImage>()[0].Texture : null;
        void Wait() => PopupBackgroundTests.Wait(world);
    }

    /// <summary>Its stage costs as much as all else, and takes its light back once it is seen again.</summary>
    [Fact]
    public void NoResultIsDrawnBehindAProfile()
    {
        using var world = GameWorld.Open();
        ContentTexts.Start(Folders.Content);
        var menus = new QuestsPage().Begin("New");
        var result = menus.BattleMenus.wavesBattleEnd.Get()!;
        result.Show();
        menus.viewCommandExecutor.ShowPlayerProfilePopup("somebody", "Orla", new());
        Wait(world);
        Assert.Equal(RenderStatus.NotRendering, result.RenderStatus);
        menus.playerProfile.Get()!.AnimateHide();
        Wait(world);
        Assert.Equal(RenderStatus.Rendering, result.RenderStatus);
        menus.HideAllMenus();
        Assert.True(result.IsHidden());
    }

    private static void Wait(World world)
    {
        for (var i = 0; i < 30; i++) world.Step(1 / 30f);
    }
}
