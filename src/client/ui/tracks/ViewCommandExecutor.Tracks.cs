#nullable disable annotations
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The waves and the treasure beach
public sealed partial class ViewCommandExecutor
{
    private IWavesProgression Waves => menus.Player.WavesProgression;
    private ITreasureBeachProgression Beach => menus.Player.TreasureBeachProgression;

    public void StartWavesMatch(int trackIndex, int tierIndex, int battleIndex) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_WAVES, new WavesGameModeSource(menus.CreateGameModeServices(), trackIndex, tierIndex, battleIndex));

    public void StartTreasureBeachMatch(int trackIndex, int tierIndex, int battleIndex) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_TREASURE_BEACH, new TreasureBeachGameModeSource(menus.CreateGameModeServices(), trackIndex, tierIndex, battleIndex));

    public void ShowWavesBattlePreviewPopup(int trackIndex, int tierIndex, int battleIndex)
    {
        var popup = menus.wavesPreview.Get()!;
        popup.ShowBattlePreviewPopup(
            trackIndex, tierIndex, battleIndex, Waves.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(trackIndex, tierIndex).Count,
            [.. Waves.GetBattle(trackIndex, tierIndex, battleIndex).Waves.Select((_, wave) => Waves.GetUiWaveState(trackIndex, tierIndex, battleIndex, wave))], Start, Waves.LoadBattleIsOnlineOnly());

        WavesBattlePreviewPopup.OnStartBattlePressedResult Start()
        {
            if (Waves.GetMissingUnitAmountToPlayTier(trackIndex, tierIndex) is > 0 and var missing)
            {
                var required = Waves.GetRequiredUnitAmountToPlayTier();
                ShowNotEnoughUnitsPopup(required, required - missing, Waves.GetGrandAllianceId(trackIndex), Waves.GetMinHeroPowerRequiredToPlayTier(trackIndex, tierIndex));
                return WavesBattlePreviewPopup.OnStartBattlePressedResult.NotEnoughUnitsWithMinPowerLevel;
            }
            if (!Waves.GetBattleTokenProgression().CanSpendDefaultAmount()) return WavesBattlePreviewPopup.OnStartBattlePressedResult.OutOfBattleTokens;
            popup.ImmediatelyHide();
            StartWavesMatch(trackIndex, tierIndex, battleIndex);
            return WavesBattlePreviewPopup.OnStartBattlePressedResult.StartBattle;
        }
    }

    public void ShowDetailedWaveInfoPopup(int trackIndex, int tierIndex, int battleIndex, int currentEnemyTurn, WavesBattleQuery wavesBattleQuery)
    {
        var state = wavesBattleQuery.GetWavesBattleState();
        menus.wavesPreview.Get()!.ShowInGame(
            tierIndex, battleIndex, [.. state.Heroes.Where(hero => !hero.IsAlive).Select(hero => hero.UnitId)], [.. state.Heroes.Where(hero => hero.IsAlive).Select(hero => hero.UnitId)],
            state.RemainingDraftableHeroes, [.. state.Waves.Select((wave, i) => Waves.GetUiWaveState(wave, trackIndex, tierIndex, battleIndex, i, currentEnemyTurn))]);
    }

    /// <summary>For whoever has beaten all who are there and waits for the next wave.</summary>
    public void HighlightEntTurnButton() => menus.kalnGameHud.Try(hud => hud.SetChangeTurnReminderVisibility(true));

    public void ShowWavesBattleEnd(
        BattleEndReason playerEndReason, List<WaveState> waveStates, List<UnitEndResult> unitsResults, LootResult rewards, Action onScreenClosed, List<AModifier> modifiers) =>
        menus.wavesBattleEnd.Get()!.Show(playerEndReason == BattleEndReason.PlayerWon, unitsResults, waveStates, rewards.Rewards, onScreenClosed, modifiers);

    public void ClaimWavesLevelUp()
    {
        if (Waves.GetChestIdForNextQuestLevelUp() is not { } chest || !Waves.HasPendingLevelUp() || Waves.ClaimPendingLevelUp() is not { } loot) return;
        ShowChestUnlock(chest, menus.Player.productsProgression.GetChestTier(), loot.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
        {
            OnOneShotFinishedShowing = _ => menus.Refresh(), OnOneShotFinishedHiding = _ => GoOnAfterUnlocks(menus.Refresh),
        });
    }

    public void ShowTreasureBeachBattlePreviewPopup(int trackIndex, int tierIndex, int battleIndex)
    {
        var (popup, heroes) = (menus.treasureBeachPreview.Get()!, Beach.GetUnitIdsOfHeroesAllowedToPlayTier(trackIndex));
        popup.Show(trackIndex, tierIndex, Beach.GetBattle(trackIndex, tierIndex, battleIndex), heroes.Count, () =>
        {
            popup.ImmediatelyHide();
            if (heroes.Count >= Beach.GetRequiredUnitAmountToPlay()) StartTreasureBeachMatch(trackIndex, tierIndex, battleIndex);
            else ShowNotEnoughUnitsPopup(Beach.GetRequiredUnitAmountToPlay(), heroes.Count, Beach.GetGrandAllianceId(trackIndex), null);
        }, Beach.LoadBattleIsOnlineOnly());
    }

    public void ShowTreasureBachBattleEnd(
        TreasureBeachEndResult treasureBeachEndResult, List<UnitEndResult> unitsResults, Action onScreenClosed, Action onRetry, List<AModifier> modifiers) =>
        menus.treasureBeachBattleEnd.Get()!.Show(treasureBeachEndResult, unitsResults, onScreenClosed, onRetry, modifiers);

    public void ShowTreasureBeachLootBagPopup(List<Reward> rewards) => menus.treasureBeachLootBag.Get()!.Show(rewards);
}

public sealed partial class MenuSystems
{
    public IMenu<WavesBattleEndScreen> wavesBattleEnd => field ??= new Menu<WavesBattleEndScreen>(screen =>
    {
        screen.Init(this);
        screen.Init(TooltipManager, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker);
    });

    public IMenu<TreasureBeachBattleEndScreen> treasureBeachBattleEnd => field ??= new Menu<TreasureBeachBattleEndScreen>(screen =>
    {
        screen.Init(this);
        screen.Init(
            Player.TreasureBeachProgression.GetBattleTokenProgression(), Player.FeatureUnlocker, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression);
    });
}
