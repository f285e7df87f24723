using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<UpdateClientPopup> updateClientPopup => field ??= Create<UpdateClientPopup>();
}

/// <summary>Recommends a newer version of the game, and leads to where the player got this one.</summary>
public sealed class UpdateClientPopup : PanelPopup
{
    protected override float Width => 860;
    protected override int Order => 900;

    public void Show() => AnimateShow();

    protected override void Build()
    {
        var words = Stack(Body);
        // Keeps the corner free for the button to close.
        words.Padding = new(40, 40, 0, 0);
        Text("UI/UpdateClientPopup_Recommended_DescriptionText", "body.center", words);
        Act("UI/UI_Message_Popup_Button_Okay", "button.primary", Body, HandleOnCloseTapped).Main();
    }
}
