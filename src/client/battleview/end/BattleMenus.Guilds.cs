/*
 * Shows the results of guild boss and guild war battles, whose server calls may end long after the
 * screen has opened. The guild boss result opens complete, and only posting its replay waits for
 * an answer, which is matched to the right battle by a counter. The guild war result opens with
 * what the client knows, and a coroutine on the screen adds the server's data or reports that none
 * came. Its tooltips share the stored answer, so those for reward and score stay closed until it
 * has arrived.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// What follows the battles of guilds
public sealed partial class BattleMenus
{
    /// <summary>The longest time in seconds to wait for the server's result of a battle.</summary>
    private const double LongestWait = 20;

    /// <summary>
    /// Counts the guild boss results shown so far, so that a late answer can tell whether its own
    /// is still the latest. If the first result took number 1 and a second raised this to 2, the
    /// answer for the first finds 1 != 2 and leaves the screen alone.
    /// </summary>
    private int _guildBossEnds;

    public IMenu<GuildBossBattleEndScreen> guildBossBattleEnd => field ??= menus.CreateMenuExternally<GuildBossBattleEndScreen>(screen => screen.Init(
        menus.TooltipManager, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker, Player.guildBossProgression.BattleTokens));

    public IMenu<GuildWarsBattleEndScreen> guildWarsBattleEnd => field ??= menus.CreateMenuExternally<GuildWarsBattleEndScreen>(screen => screen.Init(
        menus.TooltipManager, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker));

    public void ShowGuildBossBattleEndScreen(
        string bossUnitId, Rarity bossRarity, int fullBossHealth, int bossHealthAtBeginningOfBattle, int damageDealt, int bossHealthAtEndOfBattle, string? guildEmblemId,
        (List<UnitEndResult>, UnitEndResult?) unitResults, LootResult rewards, bool isFoughtOut, bool isTooLate, string? replay, int battleId, Action onScreenClosed, Action? onRetry,
        List<AModifier> modifiers)
    {
        // The number and isPosted belong to this one result and live on in PostReplay, so a new
        // result can post its own replay.
        var (end, screen, texts, isPosted) = (++_guildBossEnds, guildBossBattleEnd.Get()!, Player.guildBossProgression.GetBattleEndPerformanceTextKeys(damageDealt, bossHealthAtEndOfBattle), false);
        // All usual texts praise the attack, so an attack without damage gets its own.
        if (damageDealt == 0 && bossHealthAtEndOfBattle > 0) texts = new("UI/GuildBossBattleEndScreen_Title_NoDamage", "UI/GuildBossBattleEndScreen_Subtitle_NoDamage");
        // The attack that defeats the boss gets its own text, even with little damage.
        if (bossHealthAtEndOfBattle <= 0) texts = new("UI/GuildBossBattleEndScreen_Title_LastBlow", "UI/GuildBossBattleEndScreen_Subtitle_LastBlow");
        // The later check wins, so the order of these texts matters. No damage to a boss with 0
        // health left gives the text for the last blow, and an attack that came too late gets its
        // own text whatever it did.
        if (isTooLate) texts = new("UI/GuildBossBattleEndScreen_Title_TooLate", "UI/GuildBossBattleEndScreen_Subtitle_TooLate");
        // Posting is offered only with at least one unit result and a replay that isn't empty,
        // since PostReplay needs one to send.
        screen.Show(
            texts.TitleKey, texts.SubtitleKey, bossUnitId, fullBossHealth, bossHealthAtBeginningOfBattle, damageDealt, guildEmblemId, unitResults, rewards.Rewards, isFoughtOut,
            showPostReplaySection: unitResults.Item1.Count > 0 && !string.IsNullOrEmpty(replay), onScreenClosed, onRetry, PostReplay, modifiers);

        void PostReplay()
        {
            // Stops only if the service says it is offline. If the services are missing, the
            // comparison of null with false is false and the attempt goes on.
            if (isPosted || Globals.Get()?.gameServices?.connectionService.IsOnline() == false) return;
            // Set before the request, so a second press during the wait does nothing. It stays set
            // after a success and is taken back after a failure.
            isPosted = true;
            screen.SetPostReplayButtonBusy(true);
            Player.ReplayProgression.PostGuildBossReplay(replay!, bossUnitId, bossRarity, battleId, (result, _) =>
            {
                // By now the player may be in the next battle, or the result may be closed.
                if (end != _guildBossEnds || screen == null || screen.IsHidden())
                {
                    // The screen isn't touched here, as it may already show another battle. A
                    // failure is still reported, but only once the menus are ready; a success
                    // passes silently.
                    if (result != PostReplayResult.Success) menus.TellWhenReady(TellProblem);
                    return;
                }
                screen.SetPostReplayButtonBusy(false);
                if (result == PostReplayResult.Success)
                {
                    screen.SetPostReplaySuccessTextVisibility(true);
                    return;
                }
                // Lets the player try again.
                isPosted = false;
                TellProblem();
            });
        }

        void TellProblem() =>
            Commands.ShowGenericMessagePopup(KalnLocalization.GuildBoss.GuildBoss_BattleEndScreen_Replay_Problem_Title, KalnLocalization.GuildBoss.GuildBoss_BattleEndScreen_Replay_Problem_Description);
    }

    public void ShowGuildWarsBattleEnd(
        BattleEndReason playerEndReason, (List<UnitEndResult>, UnitEndResult?) unitsResults, List<BattleEndHealthDto> completeLineUpEnemyHealth,
        List<UnitModelWithHealth> guildWarUnits, UnitModelWithHealth? guildWarMachineOfWarUnit, GuildMemberDto? enemy, int previousPower, int slotIndex,
        int attemptDebuffCounter, int attemptDebuffPercentage, Task<CompleteGuildWarsBattleGameEventResult> battleEndCallAsyncResponse, Action onScreenClosed, List<AModifier> modifiers)
    {
        menus.Campaign?.HandleBattleEnded();
        // Filled by WaitForServer and read by the tooltips when they are opened; null means that
        // there is no answer yet or none came.
        CompleteGuildWarsBattleGameEventResult? result = null;
        var (screen, tooltips, war) = (guildWarsBattleEnd.Get()!, menus.TooltipManager, Player.GuildWarPhaseProgression);
        // The reason is also PlayerWon if time has run out before all defenders were beaten.
        var isTimeOver = playerEndReason == BattleEndReason.PlayerWon && guildWarUnits.Exists(unit => !unit.IsDead());
        // If PlayerWon comes with one of five defenders alive, isTimeOver is true and the battle
        // counts as not won. A missing enemy gives a null name, but an enemy without a name gives
        // an empty one. Health changes are matched to units by index: with five units and three
        // entries, the last two get null.
        screen.Show(new(
            playerEndReason == BattleEndReason.PlayerWon && !isTimeOver, isTimeOver, unitsResults, enemy == null ? null : enemy.displayName ?? "", GuildWarsCommandHelper.GetHolderAvatar(enemy),
            guildWarUnits.GetTotalPower() + (guildWarMachineOfWarUnit?.Power ?? 0),
            previousPower, slotIndex, attemptDebuffCounter, attemptDebuffPercentage,
            [.. guildWarUnits.Select((unit, i) => Describe(unit, i < completeLineUpEnemyHealth.Count ? completeLineUpEnemyHealth[i].GetHealthChange() : null))],
            guildWarMachineOfWarUnit == null ? null : Describe(guildWarMachineOfWarUnit, null), onScreenClosed, ShowPower, ShowReward, ShowScore, modifiers));
        screen.Run(WaitForServer());

        GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff Describe(UnitModelWithHealth unit, int? change) => new(unit, it => tooltips.ShowBattlePreviewPopup_EnemyInfo(it, unit.UnitModel, null), change);

        IEnumerator WaitForServer()
        {
            // Measured on the real clock and checked once per frame: a start at 100 gives up at
            // 120. An answer that is already there causes no wait, and one that comes after the
            // limit is no longer picked up.
            for (var end = Clock.RealNow + LongestWait; !battleEndCallAsyncResponse.IsCompleted && Clock.RealNow < end;) yield return null;
            // Result is read only after success, because it would block on an unfinished task and
            // throw on a failed one.
            result = battleEndCallAsyncResponse.IsCompletedSuccessfully ? battleEndCallAsyncResponse.Result : null;
            // A timeout, a failed call and an answer without success end the same way. With a good
            // answer, the comparison of the guilds is left out if the war is no longer active.
            if (result is not { Success: true }) screen.ShowNoAnswer();
            else screen.ShowAsyncData(new(
                war.IsGuildWarActive() ? GuildWarsCommandHelper.CreateVsData(war, Commands, tooltips, isUpdate: false, result.ScoreBreakdown?.scoreGained, guildEmblemsAreClickable: false) : null,
                result.ScoreBreakdown, result.CurrencyBreakdown, result.AttemptDebuffInfo));
        }

        // Needs nothing from the server, so it works from the start. The additional row appears
        // only while a defender is alive.
        void ShowPower(Transform anchor) => Tell(anchor, KalnLocalization.GuildWars.BES_PowerBreakdownTooltipTitle, rows =>
        {
            rows.AddDescription(KalnLocalization.GuildWars.BES_PowerBreakdownTooltipDescription);
            if (guildWarUnits.Exists(unit => !unit.IsDead())) rows.AddDescription(text => text.Show("UI/GuildWars_BES_PowerBreakdownTooltipDescription_Next"));
            rows.AddDescription(text => KalnLocalization.GuildWars.BES_PowerBreakdownTooltip_PrevPower(text, previousPower));
        });

        void ShowReward(Transform anchor)
        {
            if (result?.CurrencyBreakdown is not { } currency) return;
            Tell(anchor, KalnLocalization.GuildWars.BES_RewardBreakdownTooltipTitle, rows =>
            {
                // Without an entry for eliminations the text says 0 enemies, and the amount per
                // defeat is read when the tooltip opens.
                rows.AddDescription(text => KalnLocalization.GuildWars.BES_RewardBreakdownTooltipDescription(text, currency.enemyElimination?.enemiesKilled ?? 0, war.GetGuildWarCurrencyPerUnitDefeat()));
                if (currency.participationAmount > 0) rows.AddDescription(text => KalnLocalization.GuildWars.BES_RewardBreakdownTooltipParticipationDescription(text, currency.participationAmount));
            });
        }

        void ShowScore(Transform anchor)
        {
            if (result?.ScoreBreakdown is not { } score) return;
            Tell(anchor, KalnLocalization.GuildWars.BES_ScoreBreakdownTooltipTitle, rows =>
            {
                // Each part of the score gets a row only if the server sent it, while the total is
                // added in any case. With unit eliminations alone, the tooltip has two rows.
                if (score.enemyEliminationScore is { } enemies)
                    rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_UnitElimination(text, enemies.score, enemies.enemiesKilled));
                if (score.lineupEliminationScore is { } lineup)
                    rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_LineUpElimination(text, lineup.score, lineup.attempt, lineup.lostUnits));
                if (score.firstLineupEliminationScore is { } first)
                    rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_FirstLineUpElimination(text, first.score));
                if (score.warZoneEliminationScore is { } zone) rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_WarZoneElimination(text, zone.score));
                rows.AddDescription(text => KalnLocalization.GuildWars.BES_ScoreBreakdownTooltip_TotalScore(text, score.scoreGained));
            });
        }

        // Puts the title and separator first, so that fill only adds the rows below, and replaces
        // a tooltip that is still open.
        void Tell(Transform anchor, Action<Localize> title, Action<DynamicTooltipDefinition> fill)
        {
            DynamicTooltipDefinition rows = new();
            rows.AddTitle(title).AddSeparator();
            fill(rows);
            tooltips.ShowDynamicTooltip(anchor.SceneObject, ArrowPosition.Up, rows, replaceExistingTooltip: true);
        }
    }
}
