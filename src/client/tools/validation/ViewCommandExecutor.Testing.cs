/*
 * Connects the battle-testing tools to the client's menus: one entry point clears the screen and
 * shows the headless runner popup, the other bundles services from Globals into a command and
 * executes it at once.
 */
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Created on first access and kept in the backing field, so later reads return the same menu.
    /// </summary>
    public IMenu<HeadlessBattleRunnerPopup> headlessBattleRunnerPopup => field ??= Create<HeadlessBattleRunnerPopup>(it =>
    {
        var globals = Globals.Get();
        it.Init(globals.logger, globals.unitProgression, globals.gameConfigData);
    });
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>Closes all other popups, which would cover the results, and shows the battles' progress.</summary>
    public void ShowHeadlessBattleRunnerPopup(IEndlessBattleConfig configuration)
    {
        // Closing has to come before Show, or it could close the new popup too; without a manager
        // this step is skipped.
        menus.BackButtonManager?.TryToCloseAllPopupsByPressingBackButtonForAll();
        menus.debugSettingsMenu.Hide();
        menus.headlessBattleRunnerPopup.Get()!.Show(configuration);
    }

    /// <summary>
    /// If battleConfigs is null, the battles are listed from the loaded game config, so that config
    /// must be there before the call.
    /// </summary>
    public void StartAutomaticBattles(AutomaticTestingConfigDto[] testConfigs, float? minimumBatteryPct, CheatListBattleRunnerConfigsData? battleConfigs)
    {
        var globals = Globals.Get()!;
        AutomaticBattleServices services = new(
            globals.userProgression, globals.gameConfigData.gameConfigDto!, globals.currentKalnUniverse, globals.gameViewsRoutineStarter, globals.logger,
            new AutomaticBattleDataReporter(new BattleReportService()), battleConfigs ?? LiveEventBattles.List(globals.gameConfigData.gameConfigDto!));
        new StartAutomaticBattlesCommand(services, KalnEndlessBattlesSceneMain.Open, minimumBatteryPct, ShowDevInfoNotification).Execute(testConfigs);
    }
}
