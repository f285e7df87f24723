using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Says why the game cannot begin. Nothing else of the menus is there yet.</summary>
internal static class StartNotice
{
    private const int Order = 990;

    /// <param name="terms">Begins the names of title and text.</param>
    /// <param name="button">What is said on the button.</param>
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
