using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildWarsBattleEndScreen> guildWarsBattleEnd => field ??= new Menu<GuildWarsBattleEndScreen>(screen =>
    {
        screen.Init(this);
        screen.Init(TooltipManager, Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, Player.FeatureUnlocker);
    });
}

// Attacks in a guild war
public sealed partial class ViewCommandExecutor
{
    /// <summary>In seconds, for what the server makes of a battle.</summary>
    private const double LongestWait = 20;

    public void ShowGuildWarsBattlePreviewPopup(string warZoneId, int zonePartIndex, int slotIndex) => menus.guildWarsBattlePreviewPopup.Get()!.Show(warZoneId, zonePartIndex, slotIndex);

    public void StartGuildWarsMatch(GuildWarBattleData battleData) =>
        StartMatchOf(KalnNavigation.KALN_BATTLE_SCREEN_GUILD_WARS, new GuildWarsGameModeSource(menus.CreateGameModeServices(), battleData));

    public void ShowGuildWarsBattleEnd(
        BattleEndReason playerEndReason, (List<UnitEndResult>, UnitEndResult) unitsResults, List<BattleEndHealthDto> completeLineUpEnemyHealth,
        List<UnitModelWithHealth> guildWarUnits, UnitModelWithHealth? guildWarMachineOfWarUnit, GuildMemberDto? enemy, int previousPower, string warZoneId, int partIndex, int slotIndex,
        int attemptDebuffCounter, int attemptDebuffPercentage, Task<CompleteGuildWarsBattleGameEventResult> battleEndCallAsyncResponse, Action onScreenClosed, List<AModifier> modifiers)
    {
        menus.Campaign?.HandleBattleEnded();
        CompleteGuildWarsBattleGameEventResult? result = null;
        var (screen, tooltips, war) = (menus.guildWarsBattleEnd.Get()!, menus.TooltipManager, menus.Player.GuildWarPhaseProgression);
        // Where time has run out before the line-up was broken, the battle ends like a victory, too.
        var isTimeOver = playerEndReason == BattleEndReason.PlayerWon && guildWarUnits.Exists(unit => !unit.IsDead());
        screen.Show(new(
            playerEndReason == BattleEndReason.PlayerWon && !isTimeOver, isTimeOver, unitsResults, enemy?.displayName ?? HudTexts.Get("UI/GuildWars_Guards"), enemy?.CreateAvatarData(), guildWarUnits.GetTotalPower() + (guildWarMachineOfWarUnit?.Power ?? 0),
            previousPower, slotIndex, attemptDebuffCounter, attemptDebuffPercentage,
            [.. guildWarUnits.Select((unit, i) => Describe(unit, i < completeLineUpEnemyHealth.Count ? completeLineUpEnemyHealth[i].GetHealthChange() : null))],
            guildWarMachineOfWarUnit == null ? null : Describe(guildWarMachineOfWarUnit, null), onScreenClosed, ShowPower, ShowReward, ShowScore, modifiers));
        screen.Run(WaitForServer());

        GuildWarsWarZoneUnitWidget.ViewDataBeforeAttemptDebuff Describe(UnitModelWithHealth unit, int? change) => new(unit, it => tooltips.ShowBattlePreviewPopup_EnemyInfo(it, unit.UnitModel, null), change);

        IEnumerator WaitForServer()
        {
            for (var end = Clock.RealNow + LongestWait; !battleEndCallAsyncResponse.IsCompleted && Clock.RealNow < end;) yield return null;
            result = battleEndCallAsyncResponse.IsCompletedSuccessfully ? battleEndCallAsyncResponse.Result : null;
            // There is nothing to tell any more when the war is over, or nobody answers.
            if (result is not { Success: true } || !war.IsGuildWarActive()) screen.HandleOnContinueTapped(true);
            else screen.ShowAsyncData(new(
                GuildWarsCommandHelper.CreateVsData(war, this, tooltips, isUpdate: false, result.ScoreBreakdown?.scoreGained, guildEmblemsAreClickable: false), result.ScoreBreakdown, result.CurrencyBreakdown,
                result.AttemptDebuffInfo));
        }

        void ShowPower(Transform anchor) => Tell(anchor, "UI/GuildWars_BES_PowerBreakdownTooltipTitle", rows => rows
            .AddDescription(text => text.Show("UI/GuildWars_BES_PowerBreakdownTooltipDescription")).AddDescription(text => text.Show("UI/GuildWars_BES_PowerBreakdownTooltip_PrevPower", ("POWER", Numbers.Write(previousPower)))));

        void ShowReward(Transform anchor)
        {
            if (result?.CurrencyBreakdown is not { } currency) return;
            Tell(anchor, "UI/GuildWars_BES_RewardBreakdownTooltipTitle", rows => rows
                .AddDescription(text => text.Show(
                    "UI/GuildWars_BES_RewardBreakdownTooltipDescription", ("UNIT_AMOUNT", currency.enemyElimination?.enemiesKilled ?? 0), ("CURRENCY_AMOUNT", war.GetGuildWarCurrencyPerUnitDefeat())))
                .AddDescription(text => text.Show("UI/GuildWars_BES_RewardBreakdownTooltip_ParticipationDescription", ("CURRENCY_AMOUNT", currency.participationAmount))));
        }

        void ShowScore(Transform anchor)
        {
            if (result?.ScoreBreakdown is not { } score) return;
            Tell(anchor, "UI/GuildWars_BES_ScoreBreakdownTooltipTitle", rows =>
            {
                if (score.enemyEliminationScore is { } enemies) Add("UnitElimination", ("KILLS", enemies.enemiesKilled), ("SCORE", enemies.score / Math.Max(1, enemies.enemiesKilled)));
                if (score.lineupEliminationScore is { } lineup) Add("LineUpElimination", ("SCORE", lineup.score), ("ATTEMPT", lineup.attempt), ("UNITS_LOST", lineup.lostUnits));
                if (score.firstLineupEliminationScore is { } first) Add("FirstLineUpElimination", ("SCORE", first.score));
                if (score.warZoneEliminationScore is { } zone) Add("WarZoneElimination", ("SCORE", zone.score));
                Add("TotalScore", ("SCORE", score.scoreGained));

                void Add(string what, params (string, object?)[] parameters) => rows.AddDescription(text => text.Show($"UI/GuildWars_BES_ScoreBreakdownTooltip_{what}", parameters));
            });
        }

        void Tell(Transform anchor, string title, Action<DynamicTooltipDefinition> fill)
        {
            DynamicTooltipDefinition rows = new();
            rows.AddTitle(title).AddSeparator();
            fill(rows);
            tooltips.ShowDynamicTooltip(anchor.SceneObject, ArrowPosition.Up, rows, replaceExistingTooltip: true);
        }
    }
}
