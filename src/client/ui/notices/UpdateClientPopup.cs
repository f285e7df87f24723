using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<UpdateClientPopup> updateClientPopup => field ??= Create<UpdateClientPopup>();
}

/// <summary>Recommends a newer version of the game. Players get it where they got this one.</summary>
public sealed class UpdateClientPopup : PanelPopup
{
    protected override float Width => 860;
    protected override int Order => 900;

    public void Show() => AnimateShow();

    protected override void Build()
    {
        var words = Stack(Body);
        // The way out lies over the corner.
        words.Padding = new(40, 40, 0, 0);
        Text("UI/UpdateClientPopup_Recommended_DescriptionText", "body.center", words);
        Act("UI/UI_Message_Popup_Button_Okay", "button.primary", Body, HandleOnCloseTapped).Main();
    }
}
