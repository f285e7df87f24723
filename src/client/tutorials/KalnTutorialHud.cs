using Engine;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnTutorialHud> kalnTutorialHud => field ??= new Menu<KalnTutorialHud>(hud => hud.Init(this));
    public IMenu<TutorialPopupDialogue> tutorialPopupDialogue => field ??= Create<TutorialPopupDialogue>();

    /// <summary>The starter of tutorials. It does nothing if only a part of the game is run.</summary>
    public MetaGameTutorialStarterProxy TutorialStarter { get; } = new();
}

/// <summary>The empty screen on which tutorials put their content.</summary>
public sealed class KalnTutorialHud : Screen
{
    /// <summary>The tutorial lies over all popups.</summary>
    internal const int Order = 970;

    public override bool IsHidden() => false;
    protected override void HideInternal() { }

    protected override void OnCreated()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
    }
}
