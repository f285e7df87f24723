using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<QuitGamePopup> quitGamePopup => field ??= Create<QuitGamePopup>();
}

/// <summary>Asks whether to quit the game, after the back button on the home screen.</summary>
public sealed class QuitGamePopup : PanelPopup
{
    protected override string Title => "UI/Home_Quit";
    protected override float Width => 860;

    protected override void Build()
    {
        var answers = Row(Body, 32);
        answers.ExpandWidth = true;
        Act("UI/UI_Message_Popup_Button_Cancel", "button", answers, HandleOnCloseTapped);
        Act("UI/QuitGamePopup_QuitButton", "button.primary", answers, KalnHome.Quit).SceneObject.Add<Irrevocable>();
    }
}
