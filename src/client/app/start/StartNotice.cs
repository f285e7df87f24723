using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows why the game can't start. No other menus exist at this time.</summary>
internal static class StartNotice
{
    private const int Order = 990;

    /// <param name="terms">The beginning of the terms for the title and the text.</param>
    /// <param name="button">The term of the button.</param>
    public static void Show(string terms, Action tryAgain, string button = "UI/GameIsOpen_TryAgain")
    {
        var layer = Layer("Notice", Order);
        Shape.New<Image>("Scrim", "scrim", layer).Stretch().RaycastTarget = true;
        var panel = Stack(layer, 24, "sheet");
        (panel.Padding, panel.RectTransform.SizeDelta) = (new(40, 40, 40, 40), new(900, 0));
        panel.SceneObject.Add<FitContent>().Height = true;
        Text(terms + "_Title", "title.center", panel);
        Text(terms + "_Text", "body.center", panel).Wrap = true;
        Act(button, "button.primary", panel, () =>
        {
            EngineObject.Destroy(layer);
            tryAgain();
        });
    }
}
