/*
 * Offers sample cases of the messages about saved progress, so that each can be looked at without
 * a damaged file or a lost battle. Each state passes invented values to Open, which goes home and
 * creates a SavedStateNotices that shows them.
 */
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed class SavedStatePage : MenuPage
{
    public override string Name => "savedstate";

    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        ("Recovered", menus => Open(menus, false, new(SavedStateFault.Damaged, new(2026, 12, 24, 5, 12, 0)))),
        ("Left the arena", menus => Open(menus, false, null, new(GameMode.PvP))),
        ("Left a run with machines", menus => Open(menus, false, null, new(GameMode.MachinesOfWarEvent))),
        ("Left a guild war", menus => Open(menus, false, null, new(GameMode.GuildWars))),
        ("Left a boss", menus => Open(menus, false, null, new(GameMode.GuildBoss, IsGivenUp: true))),
        ("Not saved", menus => Open(menus, true, null)),
        ("Open twice", menus =>
        {
            // Without a recovery or a left battle no message follows, so only the home page lies
            // behind the notice.
            Open(menus, false, null);
            StartNotice.Show("UI/GameIsOpen", () => { });
        }),
    ];

    private static void Open(MenuSystems menus, bool isSavingFailing, SavedStateRecovery? recovery, LeftBattle? leftBattle = null)
    {
        // SavedStateNotices holds its message back until a page or battle is there.
        menus.viewCommandExecutor.ToHome(true);
        // The message must not stay on the following pages.
        SavedStateNotices.Create(menus, () => isSavingFailing, recovery, leftBattle).SceneObject.KeepAcrossScenes = false;
    }
}
