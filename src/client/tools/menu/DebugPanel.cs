using System.Collections;
using KalnCore;

namespace KalnClient;

/// <summary>A part of the developers' menu. Every derived class is shown without any further registration; it only needs a constructor without arguments.</summary>
public abstract class DebugPanel
{
    private static readonly Type[] _types = [.. typeof(DebugPanel).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(DebugPanel)) && !it.IsAbstract)];

    internal static IEnumerable<string> Names => _types.Select(type => ((DebugPanel)Activator.CreateInstance(type)!).Name);

    public abstract string Name { get; }

    /// <summary>The place of the panel in the menu; lower numbers come first.</summary>
    public virtual int Order => 50;

    /// <summary>Whether the panel can do anything at the moment.</summary>
    public virtual bool IsThere => true;

    /// <summary>Whether the panel needs a player, which single battles such as those of <c>./play battle</c> do not have.</summary>
    public virtual bool NeedsPlayer => true;

    /// <summary>The content of the panel, which is read again after each change.</summary>
    public abstract IEnumerable<DebugElement> Elements { get; }

    /// <summary>Called when the panel is opened. It can ask a server for its content here.</summary>
    public virtual void HandleOnOpened() { }

    public MenuSystems Menus { protected get; set; } = null!;
    protected LocalPlayer Local => Menus.Campaign.Player;

    /// <summary>Whether a battle is running. Changes of the whole player have to wait for its end.</summary>
    protected static bool IsInBattle => RunningBattle.IsActive;

    /// <summary>Loads the menus again, so that none of them shows old values.</summary>
    protected void LoadAnew()
    {
        Menus.HideAllMenus();
        if (Loader.Started()) Loader.LoadMeta();
        else Menus.viewCommandExecutor.ToHome(false);
    }

    /// <summary>Takes the player's state from the server.</summary>
    protected void Synchronise()
    {
        QMLogger.LogDebug("SettingsMenu::Sync pressed");
        WaitForServer();
        Local.AfterNextSync(error => End(error, () =>
        {
            Menus.Player.guildProgression.RefreshGuildState(null);
            if (IsInBattle) Menus.Refresh();
            else LoadAnew();
        }));
    }

    /// <summary>Fills the panel again after a change that no tap has caused.</summary>
    protected void ShowAnew() => Menus.debugSettingsMenu.Try(it => it.ShowAnew());

    /// <summary>Blocks all taps until <see cref="End"/>; only the back key works. Does nothing without a server, as the answer comes at once then.</summary>
    protected void WaitForServer()
    {
        if (Local.Services.localBackend == null) ShowSpinner();
    }

    /// <summary>Runs steps that take longer than a frame. All taps are blocked until <see cref="End"/>.</summary>
    protected void Work(IEnumerator steps)
    {
        ShowSpinner();
        // The steps belong to the spinner, as the menu behind it stands still. They end if the spinner is left.
        Menus.genericSpinner.Get()!.Run(steps);
    }

    private void ShowSpinner() => Menus.genericSpinner.Get()!.Show(null, null, canBeLeft: true);

    /// <summary>Has to be called at the end of the work for which <see cref="Work"/> or <see cref="WaitForServer"/> have blocked all taps.</summary>
    /// <param name="error">The reason for a failure; null if all went well.</param>
    protected void End(string? error, Action then)
    {
        Menus.genericSpinner.Hide();
        if (error == null) then();
        else Menus.messagePopup.Get()!.Show($"It did not work: {error}");
    }

    public static List<DebugPanel> CreateAll(MenuSystems? menus)
    {
        var all = _types.Select(type => (DebugPanel)Activator.CreateInstance(type)!).ToList();
        foreach (var panel in all) panel.Menus = menus!;
        return [.. all.OrderBy(it => it.Order).ThenBy(it => it.Name, StringComparer.Ordinal)];
    }
}
