using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MachinesOfWarEventBattleEndScreen> machinesOfWarBattleEnd => field ??= new Menu<MachinesOfWarEventBattleEndScreen>(screen =>
    {
        screen.Init(this);
        screen.Init(TooltipManager, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.LootProgression, Player.FeatureUnlocker);
    });
}

// The event of the machines of war
public sealed partial class ViewCommandExecutor
{
    private IMachinesOfWarEventProgression MachinesOfWar => menus.Player.MachinesOfWarEventProgression;

    public void ShowMachinesOfWarEventScreen() => Navigation.ToMachinesOfWarEvent();

    public void ShowMachinesOfWarEventBattlePreviewPopup(
        int tierIndex, int nodeOrBattleIndex, Action<ShowMachinesOfWarCampaignViewCommand.BeforeBattleData> saveBeforeBattleData,
        ShowMachinesOfWarCampaignViewCommand showMachinesOfWarCampaignViewCommand, Action? onBackButtonPressed, Action? onCloseButtonPressed) =>
        new ShowMachinesOfWarEventBattlePreviewPopupCommand(menus).Execute(
            tierIndex, nodeOrBattleIndex, saveBeforeBattleData, showMachinesOfWarCampaignViewCommand, onBackButtonPressed, onCloseButtonPressed);

    public void StartMachinesOfWarEventMatch(MachinesOfWarEventBattleData battleData) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_MACHINES_OF_WAR_EVENT, new MachinesOfWarEventGameModeSource(menus.CreateGameModeServices(), battleData));

    public bool RaidMachinesOfWarEventLocation(int tierIndex, int battleIndex, Transform rewardsOrigin)
    {
        if (MachinesOfWar.RaidLocation(tierIndex, battleIndex) is not { } loot) return false;
        var origin = rewardsOrigin is RectTransform place ? place.OnScreen().Center : Display.Size / 2;
        foreach (var (trigger, _) in Self.QueueManualAnimationTriggeringOfAllRewardResources(loot.Rewards.Select(it => it.Reward).OfType<Reward>())) trigger?.Execute(new(origin.X, origin.Y, 0));
        return true;
    }

    public void ShowMachinesOfWarBattleEnd(
        int nodeOrBattleIndex, int tierIndex, int starsEarned, bool hasLightningVictory, BattleEndReason battleEndResult,
        (List<UnitEndResult>, UnitEndResult) unitsResults, List<BattleEndHealthDto> completeLineUpEnemyHealth, List<UnitModelWithHealth> enemyUnits,
        UnitModelWithHealth enemyMachineOfWarUnit, LootResult rewards, bool canRetry, Action onEndBattle, Action onRetryAfterDefeat, List<AModifier> modifiers)
    {
        menus.Campaign?.HandleBattleEnded();
        menus.machinesOfWarBattleEnd.Get()!.Show(new(
            battleEndResult == BattleEndReason.PlayerWon, hasLightningVictory, MachinesOfWar.GetBattleConfig(tierIndex, nodeOrBattleIndex)?.lightningVictory, unitsResults, enemyUnits, enemyMachineOfWarUnit,
            rewards, starsEarned, canRetry, onRetryAfterDefeat, onEndBattle, modifiers,
            unitsResults.Item1.Select(hero => hero.UnitId).Distinct().ToDictionary(id => id, MachinesOfWar.GetEnhancementsForUnit)));
    }
}
