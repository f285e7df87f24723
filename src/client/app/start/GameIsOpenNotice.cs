/*
 * Covers the screen with a notice and a single button while the game is open elsewhere. Show
 * builds everything on a new layer and keeps no state, and the button removes that layer before it
 * runs the caller's action.
 */
using Engine;
using Engine.Views;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The player's game is open in another window. Nothing else of the menus is there yet.</summary>
internal static class GameIsOpenNotice
{
    private const int Order = 990;

    public static void Show(Action tryAgain)
    {
        var layer = Layer("GameIsOpen", Order);
        Shape.New<Image>("Scrim", "scrim", layer).Stretch().RaycastTarget = true;
        var panel = Stack(layer, 24, "sheet");
        (panel.Padding, panel.RectTransform.SizeDelta) = (new(40, 40, 40, 40), new(900, 0));
        panel.SceneObject.Add<FitContent>().Height = true;
        Text("UI/GameIsOpen_Title", "title.center", panel);
        Text("UI/GameIsOpen_Text", "body.center", panel).Wrap = true;
        Act("UI/GameIsOpen_TryAgain", "button.primary", panel, () =>
        {
            // Removed first, so that tryAgain can call Show again without stacking two notices.
            EngineObject.Destroy(layer);
            tryAgain();
        });
    }
}
