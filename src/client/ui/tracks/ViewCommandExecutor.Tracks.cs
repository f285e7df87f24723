/*
 * Opens the popups around wave battles and treasure beach battles, and starts those battles. Each
 * preview is filled from the player's progression and is handed a callback that checks the
 * required heroes before menus.Battles gets the track, tier and battle indices. During a wave
 * battle, the details come from the WavesBattleQuery of the match instead, combined with the
 * progression. Claimed wave rewards go through the chest screen, after which the menus are
 * refreshed.
 */
using KalnMeta;

namespace KalnClient;

// The waves and the treasure beach
public sealed partial class ViewCommandExecutor
{
    private IWavesProgression Waves => menus.Player.WavesProgression;
    private ITreasureBeachProgression Beach => menus.Player.TreasureBeachProgression;

    public void ShowWavesBattlePreviewPopup(int trackIndex, int tierIndex, int battleIndex)
    {
        var popup = menus.wavesPreview.Get()!;
        popup.ShowBattlePreviewPopup(
            trackIndex, tierIndex, battleIndex, Waves.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(trackIndex, tierIndex).Count,
            [.. Waves.GetBattle(trackIndex, tierIndex, battleIndex).Waves.Select((_, wave) => Waves.GetUiWaveState(trackIndex, tierIndex, battleIndex, wave))], Start, Waves.LoadBattleIsOnlineOnly());

        // Missing heroes are checked before battle tokens, so a player who lacks both hears about
        // the heroes. Either failure returns before the popup is hidden, so only a successful
        // start closes it from here.
        WavesBattlePreviewPopup.OnStartBattlePressedResult Start()
        {
            if (Waves.GetMissingUnitAmountToPlayTier(trackIndex, tierIndex) is > 0 and var missing)
            {
                var required = Waves.GetRequiredUnitAmountToPlayTier();
                // The second argument is the number of heroes that qualify: with 5 required and 2
                // missing, it is 3.
                ShowNotEnoughUnitsPopup(required, required - missing, Waves.GetGrandAllianceId(trackIndex), Waves.GetMinHeroPowerRequiredToPlayTier(trackIndex, tierIndex));
                return WavesBattlePreviewPopup.OnStartBattlePressedResult.NotEnoughUnitsWithMinPowerLevel;
            }
            if (!Waves.GetBattleTokenProgression().CanSpendDefaultAmount()) return WavesBattlePreviewPopup.OnStartBattlePressedResult.OutOfBattleTokens;
            popup.ImmediatelyHide();
            menus.Battles!.StartWavesMatch(trackIndex, tierIndex, battleIndex);
            return WavesBattlePreviewPopup.OnStartBattlePressedResult.StartBattle;
        }
    }

    public void ShowDetailedWaveInfoPopup(int trackIndex, int tierIndex, int battleIndex, int currentEnemyTurn, WavesBattleQuery wavesBattleQuery)
    {
        // An enemy counts as killed here only once the query has recorded its death, whereas a
        // hero counts as fallen as soon as the match state says so.
        var state = wavesBattleQuery.GetWavesBattleState();
        menus.wavesPreview.Get()!.ShowInGame(
            tierIndex, battleIndex, [.. state.Heroes.Where(hero => !hero.IsAlive).Select(hero => hero.UnitId)], [.. state.Heroes.Where(hero => hero.IsAlive).Select(hero => hero.UnitId)],
            state.RemainingDraftableHeroes, [.. state.Waves.Select((wave, i) => Waves.GetUiWaveState(wave, trackIndex, tierIndex, battleIndex, i, currentEnemyTurn))]);
    }

    public void ClaimWavesLevelUp()
    {
        // The claim comes last in the condition, so nothing is claimed while there is no chest to
        // show or no level-up pending.
        if (Waves.GetChestIdForNextQuestLevelUp() is not { } chest || !Waves.HasPendingLevelUp() || Waves.ClaimPendingLevelUp() is not { } loot) return;
        ShowChestUnlock(chest, loot.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
        {
            OnOneShotFinishedShowing = _ => menus.Refresh(), OnOneShotFinishedHiding = _ => GoOnAfterUnlocks(menus.Refresh),
        });
    }

    public void ShowTreasureBeachBattlePreviewPopup(int trackIndex, int tierIndex, int battleIndex)
    {
        // The heroes are looked up once, on opening, and the callback below reuses that list.
        var (popup, heroes) = (menus.treasureBeachPreview.Get()!, Beach.GetUnitIdsOfHeroesAllowedToPlayTier(trackIndex));
        popup.Show(trackIndex, tierIndex, Beach.GetBattle(trackIndex, tierIndex, battleIndex), heroes.Count, () =>
        {
            popup.ImmediatelyHide();
            // The popup is already hidden here, even if the battle can't start. Exactly the
            // required number is enough: 3 heroes pass when 3 are required.
            if (heroes.Count >= Beach.GetRequiredUnitAmountToPlay()) menus.Battles!.StartTreasureBeachMatch(trackIndex, tierIndex, battleIndex);
            else ShowNotEnoughUnitsPopup(Beach.GetRequiredUnitAmountToPlay(), heroes.Count, Beach.GetGrandAllianceId(trackIndex), null);
        }, Beach.LoadBattleIsOnlineOnly());
    }

    public void ShowTreasureBeachLootBagPopup(List<Reward> rewards) => menus.treasureBeachLootBag.Get()!.Show(rewards);
}
