using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<DebugSettingsInfoMenu> debugSettingsInfoMenu => field ??= Create<DebugSettingsInfoMenu>();
}

/// <summary>Shows testers of a released game its state, and the settings that they may change.</summary>
public sealed class DebugSettingsInfoMenu : PanelPopup
{
    private DebugElementsListWidget _elements = null!;

    protected override float Width => 1020;

    /// <summary>Opens the menu with the present state.</summary>
    public void Show()
    {
        var player = Menus.Campaign.Player;
        var state = new DebugData(player.Services, Menus.Player, player.Data, Menus.Settings, new()).GetDebugString();
        _elements.Show(
        [
            Option("Custom WS ping", "Use custom WebSocket ping.", FeatureToggle.WebSocketCustomPing), Option("List Guilds", "Experimental List Guilds", FeatureToggle.ExperimentalListGuilds),
            new DebugText(() => state),
        ]);
        AnimateShow();
    }

    protected override void Build() => _elements = DebugElementsListWidget.Create(Body, Menus, static () => { });

    private DebugToggle Option(string title, string note, FeatureToggle toggle) =>
        new(title, () => Menus.Settings.IsFeatureToggleEnabled(toggle), isOn => Menus.Settings.SetFeatureToggle(toggle, isOn)) { Note = note };
}
