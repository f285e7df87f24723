using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<DebugSettingsInfoMenu> debugSettingsInfoMenu => field ??= Create<DebugSettingsInfoMenu>();
}

/// <summary>All that testers of a released game need: how it is, and what they may switch there.</summary>
public sealed class DebugSettingsInfoMenu : PanelPopup
{
    private DebugElementsListWidget _elements = null!;

    protected override float Width => 1020;

    /// <summary>As it is by now.</summary>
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
