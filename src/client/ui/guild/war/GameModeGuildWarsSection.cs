using KalnMeta;

namespace KalnClient;

/// <summary>The war of the player's guild on the battle tab.</summary>
public sealed class GameModeGuildWarsSection : AGameModeButton
{
    private IGuildWarProgression Seasons => Player.GuildWarProgression;
    private IGuildWarsSharedState? War => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State;

    protected internal override int Order => 50;
    protected internal override bool IsThere => FeatureUnlocker.IsGuildWarEnabled();
    protected internal override TimeSpan? TimeLeft => War?.GetTimeLeft();
    protected override string Title => "UI/GuildWars_GameModeButton_Title";
    protected override string Unit => "sarmaAlmoric";
    protected override string Rarity => "legendary";

    protected override string Below
    {
        get
        {
            if ((Seasons.GetNextClaimableEndOfWarReward() ?? (object?)Seasons.GetNextClaimableEndOfSeasonReward()) != null) return "UI/GuildWars_GameModeButton_Reward";
            switch (War)
            {
                case IGuildWarPhaseProgression phase:
                    return GuildWarsCommandHelper.GetEnlistment(phase) switch
                    {
                        GuildWarsCommandHelper.Enlistment.NotEnlisted => "UI/GuildWars_GameModeButton_Status_NotEnlisted",
                        GuildWarsCommandHelper.Enlistment.NoParticipation => "UI/GuildWars_GameModeButton_Status_NotFoughtYet",
                        _ => HudTexts.Get("UI/GuildWars_GameModeButton_Score", ("OWN", Score(FrontLineAffiliation.Friendly)), ("ENEMY", Score(FrontLineAffiliation.Enemy))),
                    };
                case { } preparation: return $"UI/GuildWars_GameModeButton_Status_{(preparation.GetMyWarZone() == null ? "EnlistNow" : "Enlisted")}";
            }
            if (!Player.guildProgression.IsInGuild()) return "UI/GuildWars_NotInGuild_Header";
            if (!FeatureUnlocker.CanAccessGuildWar()) return HudTexts.Get("UI/GuildWars_GameModeButton_Status_ReachGuildLevel", ("LEVEL", Numbers.Write(Seasons.GetGuildWarEligibilityConfig().minGuildLevel)));
            if (Seasons.IsWaitingForPreparationPhase(out var wait)) return In("Preparation", wait);
            if (Seasons.IsWaitingForWarPhase(out wait)) return In("War", wait);
            if (Seasons.IsWaitingForEndOfSeason(out wait)) return In("SeasonEnd", wait);
            return "UI/GuildWars_InbetweenSeasons_Header";

            string Score(FrontLineAffiliation side) => Numbers.Write(War?.GetTeamData(side)?.currentScore ?? 0);
            static string In(string phase, TimeSpan? wait) => HudTexts.Get(
                $"UI/GuildWars_GameModeButton_PhaseChange_WaitingFor{phase}", ("TIME", KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(wait ?? default)));
        }
    }

    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForGuildWarsGameModeButton();
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToGuildWars(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedGuildWar();

    protected override (string, string, (string, object?)[]) GetLockedFlyoutLoca() =>
        ("UI/GuildWars_GameModeButton_Status_UnlockCondition", "UI/GuildWars_GameModeButton_Status_UnlockCondition", [("LEVEL", Seasons.GetGuildWarEligibilityConfig().minPowerLevel)]);
}
