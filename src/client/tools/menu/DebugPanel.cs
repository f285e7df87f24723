using System.Collections;
using KalnCore;

namespace KalnClient;

/// <summary>A part of the developers' menu. It takes part by being there: all that it needs is a constructor without arguments.</summary>
public abstract class DebugPanel
{
    private static readonly Type[] _types = [.. typeof(DebugPanel).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(DebugPanel)) && !it.IsAbstract)];

    internal static IEnumerable<string> Names => _types.Select(type => ((DebugPanel)Activator.CreateInstance(type)!).Name);

    public abstract string Name { get; }

    /// <summary>Those that matter most come first.</summary>
    public virtual int Order => 50;

    /// <summary>Whether there is anything that it could do at the moment.</summary>
    public virtual bool IsThere => true;

    /// <summary>Single battles, such as those of <c>./play battle</c>, have none.</summary>
    public virtual bool NeedsPlayer => true;

    /// <summary>Asked for anew whenever something has changed, so that it shows how things are.</summary>
    public abstract IEnumerable<DebugElement> Elements { get; }

    /// <summary>Somebody begins to look at it: the time to ask a server for what it shows.</summary>
    public virtual void HandleOnOpened() { }

    public MenuSystems Menus { protected get; set; } = null!;
    protected LocalPlayer Local => Menus.Campaign.Player;

    /// <summary>What changes the player as a whole has to wait for the end of a battle.</summary>
    protected static bool IsInBattle => RunningBattle.IsActive;

    /// <summary>The menus begin anew, so that none of them shows what was before.</summary>
    protected void LoadAnew()
    {
        Menus.HideAllMenus();
        if (Loader.Started()) Loader.LoadMeta();
        else Menus.viewCommandExecutor.ToHome(false);
    }

    /// <summary>The player's state comes from the server.</summary>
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

    /// <summary>What it shows has come from elsewhere, and not by a tap.</summary>
    protected void ShowAnew() => Menus.debugSettingsMenu.Try(it => it.ShowAnew());

    /// <summary>Nobody can tap anything until <see cref="End"/>, but the back key leads out. The own machine answers at once.</summary>
    protected void WaitForServer()
    {
        if (Local.Services.localBackend == null) ShowSpinner();
    }

    /// <summary>For what takes longer than a frame. Nobody can tap anything meanwhile.</summary>
    protected void Work(IEnumerator steps)
    {
        ShowSpinner();
        // It covers the menu, which stands still meanwhile. Whoever leaves it gives up the rest.
        Menus.genericSpinner.Get()!.Run(steps);
    }

    private void ShowSpinner() => Menus.genericSpinner.Get()!.Show(null, null, canBeLeft: true);

    /// <summary>To be called when all is done that <see cref="Work"/> or <see cref="WaitForServer"/> began to wait for.</summary>
    /// <param name="error">Why it did not work.</param>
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
