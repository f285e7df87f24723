using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using Enlistment = KalnClient.GuildWarsEnlistmentBannerWidget.State;

namespace KalnClient;

/// <summary>Data and texts about a guild war that several pages show.</summary>
public static class GuildWarsCommandHelper
{
    private const int UsualScore = 100;

    public static Enlistment CreateEnlistmentData(IGuildWarsSharedState? war) => war switch
    {
        IGuildWarPreparationPhaseProgression => war.GetMyWarZone() == null ? Enlistment.NotEnlisted : Enlistment.Hidden,
        IGuildWarPhaseProgression phase => !phase.IsEnlisted() ? Enlistment.NotEnlisted : phase.HasParticipated() ? Enlistment.Hidden : Enlistment.NoParticipation,
        _ => Enlistment.Hidden,
    };

    /// <summary>The points for the first defeated line-up of a war.</summary>
    /// <returns>0 when one of the enemy's line-ups was defeated already.</returns>
    public static int GetScoreForFirstLineup(IGuildWarsSharedState war) =>
        war.GetTeamData(FrontLineAffiliation.Enemy) is { timesWiped: 0 } enemies
        && !enemies.defendingFrontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).SelectMany(part => part.warZoneSlots ?? []).Any(slot => slot.defendingUnits is { Count: > 0 } && slot.IsDefeated())
            ? Math.Max(0, war.GetAllPossibleScores().FirstLineupEliminationScore.score) : 0;

    /// <summary>Whether the war has begun without the player.</summary>
    public static bool OnlyWatches(IGuildWarsSharedState? war) => war is IGuildWarPhaseProgression && CreateEnlistmentData(war) == Enlistment.NotEnlisted;

    /// <summary>Shows the time until the next preparation, which may belong to the next season.</summary>
    /// <param name="before">A text before the time.</param>
    public static void ShowWhenToEnlist(Countdown countdown, UserProgression player, string before = "") => countdown.Show(
        GetNextPreparation(player), player.TimeSource, (label, first, second) => label.SetRawText(before + HudTexts.Get("UI/GuildWars_EnlistIn", ("TIME", TimeStringUtil.OneLineFormat(first, second)))));

    /// <returns>Null when no further one is planned.</returns>
    public static DateTime? GetNextPreparation(UserProgression player)
    {
        var now = player.TimeSource.GetServerTimeUtcAsDateTime();
        return player.GuildWarProgression.GetSchedule().Where(phase => phase.type == GuildWarsStatus.Preparation)
            .Select(phase => (DateTime?)DateTime.UnixEpoch.AddMilliseconds(phase.startDate)).Where(start => start > now).Min();
    }

    /// <summary>Gives a button the gold style if it leads to the player's next step.</summary>
    public static void Invite(this Button button, bool isInviting)
    {
        var ink = isInviting ? "goldText" : "text";
        button.Style(isInviting ? "button.primary" : "button.info");
        button.GetInChildren<TextLabel>(inactive: true)[0].In(ink);
        foreach (var sign in button.GetInChildren<Image>(inactive: true).Where(it => it.SceneObject.Name == "sword")) sign.Color = Theme.Color(ink);
    }

    /// <summary>Adds a sign that tells when there is no connection. Without one the page does not show what others do.</summary>
    public static ConnectivityChecker AddOfflineSign(Component place)
    {
        var sign = Pieces.Row(place, 10, "line.enemy");
        sign.Padding = new(16, 20, 8, 8);
        Pieces.Sign("warning", "enemy+30", sign, 36);
        Pieces.Text(KalnLocalization.GuildBoss.BattleStartButton_WaitingForLoadBattleCallback, "body", sign);
        var checker = place.SceneObject.Add<ConnectivityChecker>();
        checker.NoConnectionIcon = sign.SceneObject;
        return checker;
    }

    /// <summary>The defender of a place. A tap shows the player, or an explanation of the guards. For a player who has left the guild only a name is shown.</summary>
    /// <param name="holder">The member; null for guards and for a player who has left the guild.</param>
    public static PlayerIdentityWidget.ViewData CreatePlayerIdentityData(GuildMemberDto? holder, bool isOccupied, IViewCommandExecutor commands, ITooltipManager? tooltipManager)
    {
        if (holder == null)
            return new("", GetHolderAvatar(null), (_, tapped) =>
            {
                if (isOccupied) tooltipManager?.ShowTitle(tapped.SceneObject, ArrowPosition.Down, TellName, useOldText: true);
                else ShowGuards(tooltipManager, tapped.SceneObject);
            }, TellName);
        var member = ViewCommandHelper.CreatePlayerIdentityData(holder, (it, _) => commands.ShowPlayerProfilePopup(holder.userId ?? "", it.PlayerName, it.Avatar));
        return member.PlayerName != "" ? member : member with { OnPlayerNameLocalize = TellName };

        void TellName(Localize label) => label.Show(KalnLocalization.GuildWars.PlayerName(isOccupied ? "" : null));
    }

    /// <summary>The state of each line-up in a part of a zone.</summary>
    public static List<GuildWarsSlotStatusesWidget.LineUpState> CreateSlotStatusData(WarZoneDto warZone, int partIndex, IGuildWarsSharedState war)
    {
        // During the war, guards defend the parts that no member has taken.
        var (part, fight) = (warZone.GetWarZonePart(partIndex), war as IGuildWarPhaseProgression);
        return [.. (part?.warZoneSlots ?? []).Select((slot, i) => fight == null && !part!.IsOccupied() ? GuildWarsSlotStatusesWidget.LineUpState.Free
            : !slot.IsAlive() ? GuildWarsSlotStatusesWidget.LineUpState.Fallen
            : fight?.SlotIsBeingAttacked(warZone.zoneId, partIndex, i) == true ? GuildWarsSlotStatusesWidget.LineUpState.Attacked : GuildWarsSlotStatusesWidget.LineUpState.Standing)];
    }

    /// <summary>How many line-ups of each rarity a tier of zones has.</summary>
    public static Dictionary<WarZoneTierType, Dictionary<Rarity, int>> GetBattlefieldZoneTierRarityCounts(List<BattlefieldZoneTierConfigDto>? tiers) =>
        (tiers ?? []).DistinctBy(tier => tier.zoneTierId).ToDictionary(tier => tier.zoneTierId, tier => (tier.rarityCaps ?? []).CountBy(cap => cap).ToDictionary());

    /// <summary>The attacks that the player has left.</summary>
    public static GuildWarsAttemptsWidget.ViewData CreateAttemptsData(IGuildWarsSharedState war) => new(war.GetAttemptsLeft(), war.GetMaxAttempts());

    /// <param name="holder">The member; null for guards, who defend where no member does.</param>
    public static AvatarData GetHolderAvatar(GuildMemberDto? holder) =>
        holder?.CreateAvatarData() ?? AvatarData.CreateUnknown(Globals.Get()?.globalValues?.guildWarsDefaultDefenderAvatarId);

    /// <summary>Explains the guards, who have no profile.</summary>
    private static void ShowGuards(ITooltipManager? tooltipManager, SceneObject anchor) =>
        tooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, (title, text) => (title.Term, text.Term) = ("UI/GuildWars_Attack_Player_Unoccupied", "UI/GuildWars_Guards_Text"));

    /// <summary>The colour of a phase.</summary>
    public static string GetPhaseColor(GuildWarsStatus status) => status switch { GuildWarsStatus.War => "enemy+45", GuildWarsStatus.Preparation => "own+45", _ => "text" };

    /// <summary>The power level that a player needs for guild wars.</summary>
    public static int GetPowerLevelNeeded(UserProgression player) =>
        Math.Max(player.FeatureUnlocker.PowerLevelNeededToUnlockGuilds.GetValue(), player.GuildWarProgression.GetGuildWarEligibilityConfig().minPowerLevel);

    /// <summary>A short text about the player's part in the war.</summary>
    /// <returns>A term or a translated text.</returns>
    public static string GetStatus(UserProgression player)
    {
        var (seasons, war) = (player.GuildWarProgression, player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State);
        var (lastWar, lastSeason) = (seasons.GetNextClaimableEndOfWarReward(), seasons.GetNextClaimableEndOfSeasonReward());
        // Players who have not taken part can see the result, but get no reward.
        if (lastWar is { participated: true } || lastSeason is { participated: true }) return "UI/GuildWars_GameModeButton_Reward";
        if (lastWar != null || lastSeason != null) return $"UI/GuildWars_GameModeButton_{(lastWar != null ? "War" : "Season")}Over";
        if (war != null) return GetStatus(war);
        if (!player.guildProgression.IsInGuild()) return "UI/GuildWars_NotInGuild_Header";
        if (!player.FeatureUnlocker.CanAccessGuildWar()) return HudTexts.Get(KalnLocalization.GuildWars.GameModeButton_ReachGuildLevel, seasons.GetGuildWarEligibilityConfig().minGuildLevel);
        if (seasons.IsWaitingForPreparationPhase(out var wait)) return In(KalnLocalization.GuildWars.GameModeButton_PhaseChange_WaitingForPreparation, wait);
        if (seasons.IsWaitingForWarPhase(out wait)) return In(KalnLocalization.GuildWars.GameModeButton_PhaseChange_WaitingForWar, wait);
        if (seasons.IsWaitingForEndOfSeason(out wait)) return In(KalnLocalization.GuildWars.GameModeButton_PhaseChange_WaitingForSeasonEnd, wait);
        // A phase is running without the player. Those who have just joined may still become part of a preparation, which the server tells a moment later.
        if (seasons.HasStatusAccordingToSchedule(GuildWarsStatus.War)) return "UI/GuildWars_NotPartOfRunningWarPhase_Header";
        return seasons.HasStatusAccordingToSchedule(GuildWarsStatus.Preparation) ? "UI/GuildWars_Timer_Phase_Preparation" : "UI/GuildWars_InbetweenSeasons_Header";

        static string In(Action<Localize, string> phase, TimeSpan? wait) => HudTexts.Get(phase, KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(wait ?? default));
    }

    /// <summary>A short text about the running phase and the player's part in it.</summary>
    /// <inheritdoc cref="GetStatus(UserProgression)"/>
    public static string GetStatus(IGuildWarsSharedState war)
    {
        if (war is IGuildWarPhaseProgression)
            return CreateEnlistmentData(war) is var enlistment and not Enlistment.Hidden ? GuildWarsEnlistmentBannerWidget.GetTerm(enlistment)
                : HudTexts.Get("UI/GuildWars_GameModeButton_Score", ("OWN", GetScore(war, FrontLineAffiliation.Friendly)), ("ENEMY", GetScore(war, FrontLineAffiliation.Enemy)),
                    ("GUILD", PlayerText.Of(war.GetTeamData(FrontLineAffiliation.Friendly)?.guildWarGuildData?.guildName)),
                    ("OTHERS", PlayerText.Of(war.GetTeamData(FrontLineAffiliation.Enemy)?.guildWarGuildData?.guildName)));
        return war.GetBattlefieldLevel() == 0 ? "UI/GuildWars_Battlefield_Status_NotParticipating"
            : Pieces.TermOf(text => KalnLocalization.GuildWars.GameModeButton_SeasonRunningLabel(text, isEnlisted: war.GetMyWarZone() != null));
    }

    public static string GetScore(IGuildWarsSharedState war, FrontLineAffiliation side) => Numbers.Write(war.GetTeamData(side)?.currentScore ?? 0);

    /// <returns>The number of members who have a part of a zone, and that of all members.</returns>
    public static (int Enlisted, int All) GetEnlistedMemberCounts(IGuildWarsSharedState? war)
    {
        var team = war?.GetTeamData(FrontLineAffiliation.Friendly);
        return (team?.defendingFrontline.GetAllWarZones().SelectMany(zone => zone.GetParts()).Count(part => !string.IsNullOrEmpty(part.occupiedByUserId)) ?? 0, team?.guildWarGuildData?.members?.Count ?? 0);
    }

    /// <param name="gainedFriendlyScore">The points of the last battle; null for none.</param>
    public static GuildWarsVsWidget.ViewData CreateVsData(
        IGuildWarsSharedState war, IViewCommandExecutor viewCommandExecutor, ITooltipManager? tooltipManager, bool isUpdate, int? gainedFriendlyScore = null, bool guildEmblemsAreClickable = true)
    {
        var (own, enemies, isWar) = (war.GetTeamData(FrontLineAffiliation.Friendly), war.GetTeamData(FrontLineAffiliation.Enemy), war is IGuildWarPhaseProgression);
        var (scores, chests) = (isWar ? war.GetAllPossibleScores() : GuildWarPossibleScoreBreakDown.Unknown(), war.GetEndOfWarChestTypes());
        var (ownScore, enemyScore) = (own?.currentScore ?? 0, enemies?.currentScore ?? 0);
        return new(
            own?.guildWarGuildData?.guildName, enemies?.guildWarGuildData?.guildName, own?.guildWarGuildData?.icon, enemies?.guildWarGuildData?.icon, ownScore, enemyScore,
            enemies?.timesWiped, enemies == null ? null : own?.timesWiped, gainedFriendlyScore, isWar ? war.CalculateAverageScorePerBattle() : UsualScore, isUpdate, Details(own), Details(enemies),
            anchor => ShowScoreSystem(tooltipManager, anchor.SceneObject, scores), chests?.WinType, chests?.LossType, ownScore > enemyScore, isWar ? own?.totalAttemptsLeft : own?.totalMaxAttempts,
            isWar ? enemies?.totalAttemptsLeft : enemies?.totalMaxAttempts, Content(chests?.Win), Content(chests?.Loss));

        Action? Details(GuildWarTeamDto? team) =>
            guildEmblemsAreClickable && team?.guildWarGuildData?.guildId is { } guildId ? () => viewCommandExecutor.ShowGuildDetailsPopup(guildId) : null;
        Action? Content(ChestId? chest) => chest is { } id ? () => viewCommandExecutor.ShowGenericChestContentPopup(id) : null;
    }

    private static void ShowScoreSystem(ITooltipManager? tooltipManager, SceneObject anchor, GuildWarPossibleScoreBreakDown scores) => tooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Up, new(
        new DynamicTooltipTitle(KalnLocalization.GuildWars.ScoreSystem_Tooltip_Title), new DynamicTooltipDescription(text => KalnLocalization.GuildWars.ScoreSystem_Tooltip_Description(text, scores))),
        replaceExistingTooltip: true);

    /// <summary>Tells that a leader has moved the player to another zone while the player was busy with the old one.</summary>
    /// <param name="zoneName">The name of the new zone.</param>
    public static void TellSentElsewhere(IViewCommandExecutor commands, string zoneName, Action onClosed) => commands.ShowSimpleMessagePopup(
        text => text.Show("UI/GuildWars_WarZone_SwitchPlayer_MessageWhileLineUpEditing", ("ZONE_NAME", HudTexts.Get(KalnLocalization.GuildWars.WarZoneNameTerm(zoneName)))), onClosed);

    internal const string TooLateTerm = "UI/GuildWars_BattlefieldSelection_ConfirmButton_Flyout_DuringWar";

    /// <summary>Asks a question about a place in a zone during the preparation. The popup closes by itself only when the war begins.</summary>
    public static void Ask(IViewCommandExecutor commands, IGuildWarPreparationPhaseProgression preparation, string question, (string Term, Action? Then) green, (string Term, Action? Then) red)
    {
        commands.ShowGenericMessagePopup(
            text1Localize: text => text.Show(question), button1Config: Answer(GenericMessagePopup.ButtonConfig.TappableGreenButton, green),
            button2Config: Answer(GenericMessagePopup.ButtonConfig.TappableRedButton, red), showCloseButtons: false);

        GenericMessagePopup.ButtonConfig Answer(
            Func<GenericMessagePopup.ButtonConfig.Cost?, KalnLocalization.LocalizeCallback?, Action?, GenericMessagePopup.ButtonConfig> create, (string Term, Action? Then) answer) =>
            create(null, text => text.Show(answer.Term), () =>
            {
                commands.CloseGenericMessagePopup();
                answer.Then?.Invoke();
            }).AsLongAs(preparation.IsPreparationPhaseActive, TooLateTerm);
    }

    /// <summary>Shows the power in thousands.</summary>
    public static void ShowPower(Localize label, PowerRatioDto power) => label.Show(
        "UI/GuildWars_WarStatusPopup_Power_Ratio_Label", ("CURRENT_POWER", Numbers.Write((int)(power.current / 1000))), ("TOTAL_POWER", Numbers.Write((int)(power.total / 1000))), ("POWER_RATIO", power.Ratio.ToString("N1", Numbers.Format)));

    public static void DescribeBuff(Localize text, WarZoneBuffData buff) => KalnLocalization.Abilities.CurrentLevelDescription(
        text, $"{buff.triggeredAbilityType}", new StatefulAbilityConfiguration(new AbilityState(buff.buffAmount), buff.buffAbilityConfig[Rarity.Common]), ownerUnitId: null, isReleased: true, isActive: false);

    /// <summary>Explains an ability that a zone gives to others or that helps its defenders.</summary>
    /// <param name="isSource">Whether the zone gives the ability to others.</param>
    public static void ShowBuff(ITooltipManager? tooltipManager, SceneObject anchor, WarZoneBuffData buff, bool isSource)
    {
        var ability = $"{buff.triggeredAbilityType}";
        DynamicTooltipDefinition rows = new();
        rows.AddTitle(isSource ? KalnLocalization.GuildWars.Buff_Tooltip_Title_Source : KalnLocalization.GuildWars.Buff_Tooltip_Title_Active).AddSeparator();
        if (isSource) rows.AddDescription(text => KalnLocalization.Abilities.Name(text, ability, isReleased: true, isActive: false));
        else rows.AddDescription(text => KalnLocalization.GuildWars.GuildWars_Buff_Tooltip_Info_AbilityName(text, buff.triggeredAbilityType, buff.buffAmount));
        rows.AddInfo(text => DescribeBuff(text, buff)).AddSeparator();
        if (isSource) rows.AddDescription(text => KalnLocalization.GuildWars.Buff_Tooltip_Description_Scope(text, buff.buffScope));
        else
            rows.AddTitle(KalnLocalization.GuildWars.Buff_Tooltip_Subtitle_Sources).AddDescription(text => text.SetRawText(string.Join(
                KalnLocalization.GuildWars.Buff_Tooltip_Info_Sources_Separator(), buff.sourceVisualIds.Select(source => HudTexts.Get(KalnLocalization.GuildWars.WarZoneNameTerm(source))))));
        tooltipManager?.ShowDynamicTooltip(anchor, ArrowPosition.Up, rows, replaceExistingTooltip: true);
    }
}
