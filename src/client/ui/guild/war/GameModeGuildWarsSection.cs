using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.KalnGameModes;

namespace KalnClient;

/// <summary>The card of the guild war on the battle tab.</summary>
public sealed class GameModeGuildWarsSection : AGameModeButton
{
    private Image _missedChest = null!;

    private IGuildWarsSharedState? War => Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State;

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.GuildWars;
    protected internal override int Order => 50;
    protected internal override bool IsThere => FeatureUnlocker.IsGuildWarEnabled();

    /// <summary>The time until the phase or the season ends, or between two seasons until the next one begins.</summary>
    protected internal override TimeSpan? TimeLeft => War?.GetTimeLeft() ?? Player.GuildWarProgression.GetTimeTilSeasonEnd() ?? Player.GuildWarProgression.GetTimeTilNextSeasonStart();
    protected override bool IsAnnounced => War == null && Player.GuildWarProgression.GetTimeTilSeasonEnd() == null;
    protected override string Title => "UI/GuildWars_GameModeButton_Title";
    protected override string Unit => "sarmaAlmoric";
    protected override string Rarity => "legendary";

    protected override GameMode? Mode => GameMode.GuildWars;

    /// <summary>The status of the war. A reward is left out, as the chest shows it, and the score is added only while the player has still something to do.</summary>
    protected override string Below => War is not { } war ? GuildWarsCommandHelper.GetStatus(Player)
        : war is IGuildWarPhaseProgression && GuildWarsCommandHelper.CreateEnlistmentData(war) is not GuildWarsEnlistmentBannerWidget.State.Hidden
            ? $"{GuildWarsCommandHelper.GetScore(war, FrontLineAffiliation.Friendly)} : {GuildWarsCommandHelper.GetScore(war, FrontLineAffiliation.Enemy)}. {HudTexts.Get(GuildWarsCommandHelper.GetStatus(war))}"
            : GuildWarsCommandHelper.GetStatus(war);

    /// <summary>Between two wars the text tells the remaining time.</summary>
    protected override bool IsBelowInMotion => War == null;

    protected override ChestId? WaitingChest =>
        (Player.GuildWarProgression.GetNextClaimableEndOfWarReward()?.rewardId ?? Player.GuildWarProgression.GetNextClaimableEndOfSeasonReward()?.rewardId) is { } chest ? new(chest) : null;

    /// <summary>Whether the result of a war or a season waits, even one without a chest.</summary>
    private bool HasReward => Player.GuildWarProgression.GetNextClaimableEndOfWarReward() != null || Player.GuildWarProgression.GetNextClaimableEndOfSeasonReward() != null;

    protected override (string?, string?)? Emblems => War is { } war && war.GetTeamData(FrontLineAffiliation.Friendly)?.guildWarGuildData is { } own
        ? (own.icon, war.GetTeamData(FrontLineAffiliation.Enemy)?.guildWarGuildData?.icon) : null;

    /// <summary>The battlefield and the guild's place in the season. Before a war only the own guild is shown, with its name.</summary>
    protected override string BetweenEmblems
    {
        get
        {
            // A chest that waits would lie on the words.
            if (HasReward) return "";
            if (War is not IGuildWarPhaseProgression war)
                return War?.GetTeamData(FrontLineAffiliation.Friendly)?.guildWarGuildData?.guildName is { } name ? PlayerText.Of(name) : "";
            // The guild's place is not known while it is being loaded, or when that has failed.
            return Player.GuildWarProgression.CurrentLeaderboardPosition is not { } position ? HudTexts.Get(KalnLocalization.GuildWars.BattlefieldStatus, war.GetBattlefieldLevel())
                : position < 0 ? HudTexts.Get("UI/GuildWars_GameModeButton_Unranked", ("LEVEL", Numbers.Write(war.GetBattlefieldLevel())))
                : HudTexts.Get("UI/GuildWars_GameModeButton_Battlefield", ("LEVEL", Numbers.Write(war.GetBattlefieldLevel())), ("PLACE", HudTexts.Get("UI/GuildWars_Leaderboard_Position", ("POSITION", Numbers.Write(position + 1)))));
        }
    }

    protected override void BuildMore()
    {
        // The card's time is mostly that of a war, so that the tooltip tells that of the season.
        TimePill.NameAtRest(text =>
        {
            var seasons = Player.GuildWarProgression;
            var (end, next) = (seasons.GetTimeTilSeasonEnd(), seasons.GetTimeTilNextSeasonStart());
            Action<Localize, string> say = end != null ? KalnLocalization.GuildWars.GameModeButton_PhaseChange_WaitingForSeasonEnd : KalnLocalization.GuildWars.MainView_PhaseChange_InbetweenSeasons;
            say(text, KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(end ?? next ?? default));
        });
        _missedChest = PlaceChest(Parts.Picture(ThingArt.Get("chest", "common"), this, Align.UpperRight, 0, 0, 0, 0)).NameAtRest("UI/GuildWars_WarEndRewardPopup_NotParticipated");
        _missedChest.Color = new(0.45f, 0.48f, 0.58f);
    }

    /// <summary>Shows a grey chest when the war is over and the player has not taken part.</summary>
    protected override void ShowMore()
    {
        _missedChest.SceneObject.SetActive(LooksOpen && WaitingChest == null && HasReward);
        if (_missedChest.SceneObject.ActiveSelf) PlaceChest(_missedChest);
    }

    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForGuildWarsGameModeButton();
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToGuildWars(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedGuildWar();

    /// <summary>During a war the card also looks open for members who can't take part yet.</summary>
    protected override bool LooksOpen => War != null || base.LooksOpen;

    protected override (string, string, (string, object?)[]) GetLockedFlyoutLoca() =>
        ("UI/GuildWars_GameModeButton_Status_UnlockCondition", "UI/GuildWars_GameModeButton_Status_UnlockCondition", [("LEVEL", GuildWarsCommandHelper.GetPowerLevelNeeded(Player))]);
}
