/*
 * Works from the outside in: events are paired by id, their modules by uuid, and each pair of
 * modules goes to the check for its type. The server's modules arrive as raw JSON and are parsed
 * into the classes that the client uses, so that like is compared with like. The validators
 * further down do the field comparisons and join them with | instead of ||, because each operand
 * has to run to log its own warning. Warnings go through the shared logger of
 * DiscrepancyValidatorUtils, which InitLogger sets beforehand; the results do not depend on it.
 */
using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json.Linq;
using static KalnMeta.DiscrepancyValidatorUtils;

namespace KalnMeta;

/// <summary>Compares the live events that both the server and the client know, with all their modules except offers.</summary>
public static class LiveEventDiscrepancyValidator
{
    /// <summary>
    /// An event that only one side has is no difference, and a client without events returns false
    /// at once. Only pairs reach CheckForLiveEventPairDiscrepancy.
    /// </summary>
    public static bool CheckForLiveEventDiscrepancy(IList<LiveEventPlayerStateDto>? serverLiveEvents, IList<LiveEventProgressionData> localLiveEvents) =>
        !SkipCheck(serverLiveEvents, localLiveEvents) && CheckPairs(
            serverLiveEvents, localLiveEvents, server => server.liveEventId, local => local.liveEventId, _ => false, _ => false, CheckForLiveEventPairDiscrepancy);

    /// <summary>
    /// Unlike whole events, a module that one side lacks is a difference. Offers stay out because
    /// both id functions return null for them, and CheckPairs leaves out items without an id.
    /// </summary>
    public static bool CheckForLiveEventPairDiscrepancy(LiveEventPlayerStateDto server, LiveEventProgressionData local)
    {
        // Used only in the messages; the modules are paired by uuid.
        string? id = server.liveEventId.GetStringValue();
        return CheckPairs(
            server.modules, local.components, GetUuid, module => module.type == LiveEventModuleType.OfferProduct ? null : module.uuid.GetStringValue(),
            module => Report($"Server had a live event module which is missing from the client: liveEventId:{id}, module: {module.type}"),
            module => Report($"Client had a live event module which is missing from the server: liveEventId:{id}, module: {module.type}"),
            CheckLiveEventModulePairForDiscrepancy);
    }

    /// <summary>
    /// Null makes CheckPairs leave the module out: for the two excluded types, which are matched in
    /// exact case, for a module without JSON, and for JSON without a uuid. The null test has to
    /// come before the parsing. Text that is not a JSON object makes JObject.Parse throw, which
    /// ends the whole comparison.
    /// </summary>
    private static string? GetUuid(LiveEventModuleDto module) =>
        module.type is "offerProduct" or "moduleDependencies" || module.module == null ? null : (string?)JObject.Parse(module.module.ToString())["uuid"];

    /// <summary>
    /// The client's type picks the check. If the server declares another type under the same uuid,
    /// say questState against the client's Tracker, the cast in Check gives null and the pair is
    /// reported as a mismatch. Types without a case here count as equal.
    /// </summary>
    public static bool CheckLiveEventModulePairForDiscrepancy(LiveEventModuleDto moduleDto, LiveEventProgressionDataModule module)
    {
        // Needs moduleDto.module to be set when the type is known. Pairs from
        // CheckForLiveEventPairDiscrepancy meet this, since GetUuid drops modules without JSON; a
        // direct caller has to see to it.
        LiveEventProgressionDataModule? server = ParseLiveEventComponent(moduleDto);
        return module.type switch
        {
            LiveEventModuleType.BattlePassEventModule => CheckLiveEventBattlePassForDiscrepancy(server, module),
            LiveEventModuleType.LegendaryHeroEvent => CheckLegendaryEventForDiscrepancy(server, module),
            LiveEventModuleType.SeasonalEvent => CheckSeasonalEventForDiscrepancy(server, module),
            LiveEventModuleType.MowEvent => CheckMowEventForDiscrepancy(server, module),
            LiveEventModuleType.QuestState => CheckQuestsForDiscrepancy(server, module),
            LiveEventModuleType.HeroReleaseEvent => CheckHeroReleaseEventForDiscrepancy(server, module),
            LiveEventModuleType.GameModifier => CheckModifierForDiscrepancy(server, module),
            LiveEventModuleType.Tracker => CheckTrackerForDiscrepancy(server, module),
            LiveEventModuleType.HomeScreenEvent => CheckHomeScreenEventForDiscrepancy(server, module),
            LiveEventModuleType.CampaignEvent => CheckCampaignEventForDiscrepancy(server, module),
            _ => false,
        };
    }

    /// <returns>Null for a type of module that this version does not know.</returns>
    public static LiveEventProgressionDataModule? ParseLiveEventComponent(LiveEventModuleDto module) =>
        Enum.TryParse(module.type, ignoreCase: true, out LiveEventModuleType type) ? LiveEventComponentHelper.ParseDtoData(type, module.module!.ToString()) : null;

    /// <returns>True when a module is null because its type was not the expected one.</returns>
    public static bool CheckModulesNull<T>([NotNullWhen(false)] T? server, [NotNullWhen(false)] T? client) where T : LiveEventProgressionDataModule =>
        (server, client) switch
        {
            (null, _) => Report("Server live event component doesn't seem to match its declared type"),
            (_, null) => Report("Client live event component doesn't seem to match its declared type"),
            _ => false,
        };

    // One check for each type of module. A module of the wrong type is reported as a difference.

    public static bool CheckLiveEventBattlePassForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<BattlePassEventModuleData>(server, client, (server, client) => server.points != client.points
            && Report($"Server ({server.points}) and client ({client.points}) Battle Pass module points don't match"));

    /// <summary>
    /// Only the number of payouts is compared, so other differences between two legendary events go
    /// unreported.
    /// </summary>
    public static bool CheckLegendaryEventForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<LegendaryHeroEventDataModule>(server, client, (server, client) => server.ecBonusPayouts != client.ecBonusPayouts
            && Report($"Server ({server.ecBonusPayouts}) and client ({client.ecBonusPayouts}) Legendary Event payout counter don't match"));

    /// <summary>
    /// Checks only that both modules have the expected class; their contents are not compared.
    /// </summary>
    public static bool CheckSeasonalEventForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<SeasonalEventModuleData>(server, client, (_, _) => false);

    public static bool CheckMowEventForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<MachinesOfWarEventModuleData>(server, client, MowEventDiscrepancyValidator.CheckForMowEventDiscrepancy);

    /// <summary>
    /// The message here is logged only after the quest check has found a difference. A server
    /// module without a quests section passes null as the server's quests.
    /// </summary>
    public static bool CheckQuestsForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<QuestsEventModuleData>(server, client, (server, client) =>
            QuestProgressDiscrepancyValidator.CheckForQuestDiscrepancy(server.quests?.quests, client.GetQuests()) && Report("Battle pass quests on client and server don't match"));

    public static bool CheckHeroReleaseEventForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<HeroReleaseEventModuleData>(server, client, (server, client) =>
        {
            // Returns the differences as texts instead of logging them, so they are logged here
            // one by one, and a list that is not empty means a difference.
            List<string> errors = EventCurrencyBonusDto.GetValidationErrors(client.ecBonuses, server.ecBonuses, "HRE");
            errors.ForEach(LogWarning);
            return errors.Count > 0;
        });

    public static bool CheckModifierForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<ModifierEventModuleData>(server, client, ModifierModuleDiscrepancyValidator.CheckForModuleDiscrepancy);

    public static bool CheckTrackerForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<TrackerEventModuleData>(server, client, TrackerModuleDiscrepancyValidator.CheckForModuleDiscrepancy);

    /// <summary>
    /// Can be true only for a module of the wrong class, because the validator itself returns false
    /// even when the points differ.
    /// </summary>
    public static bool CheckHomeScreenEventForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<HomeScreenEventModuleData>(server, client, HomeScreenEventDiscrepancyValidator.CheckForModuleDiscrepancy);

    public static bool CheckCampaignEventForDiscrepancy(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client) =>
        Check<CampaignEventModuleData>(server, client, CampaignEventModuleDiscrepancyValidator.CheckForModuleDiscrepancy);

    /// <summary>
    /// Shared frame of the typed checks. A module is null after the cast when it could not be
    /// parsed or is of another class; that counts as a difference, and isDifferent is not called.
    /// It can therefore rely on two modules that are not null.
    /// </summary>
    private static bool Check<T>(LiveEventProgressionDataModule? server, LiveEventProgressionDataModule? client, Func<T, T, bool> isDifferent) where T : LiveEventProgressionDataModule
    {
        (T? ofServer, T? ofClient) = (server as T, client as T);
        // Here || is needed: with | the comparison would also run on null modules. When both are
        // null, only the server's message is logged.
        return CheckModulesNull(ofServer, ofClient) || isDifferent(ofServer, ofClient);
    }
}

public static class HomeScreenEventDiscrepancyValidator
{
    /// <returns>Always false: a difference in points is logged, but is no fault of the client, since the server may add the points of other players.</returns>
    public static bool CheckForModuleDiscrepancy(HomeScreenEventModuleData serverComponent, HomeScreenEventModuleData clientComponent)
    {
        Validate(clientComponent.points, serverComponent.points, $"home screen event with module id: {serverComponent.uuid.GetStringValue()}.points");
        return false;
    }
}

public static class CommonDiscrepancyValidator
{
    /// <summary>
    /// Takes the client first, whereas the callbacks of CheckPairs get the server first. Swapped
    /// arguments would give the same result but name the wrong side in the warnings.
    /// </summary>
    public static bool CompareEcBonus(LiveEventECBonusDto? ecBonusClient, LiveEventECBonusDto? ecBonusServer, string logHint)
    {
        // No bonus on either side is equal and returns false. A bonus on one side only is logged
        // by NumberOfNulls and returns true, and its fields are not compared.
        NumNulls nulls = NumberOfNulls(ecBonusClient, ecBonusServer, logHint + "EcBonus");
        if (nulls.ShouldReturn()) return nulls.GetReturnResult();
        return Validate(ecBonusClient!.amount, ecBonusServer!.amount, logHint + "ecBonus.amount")
            | Validate(ecBonusClient.validFrom, ecBonusServer.validFrom, logHint + "ecBonus.validFrom")
            | Validate(ecBonusClient.validUntil, ecBonusServer.validUntil, logHint + "ecBonus.validUntil")
            | Validate(ecBonusClient.resourceId, ecBonusServer.resourceId, logHint + "ecBonus.resourceId");
    }
}

public static class CampaignEventModuleDiscrepancyValidator
{
    private const string Module = "campaignEventModule";

    /// <summary>
    /// Compares the selected campaign, the bonus and the payouts. All three run even if the first
    /// differs, so one call logs the differences of each.
    /// </summary>
    public static bool CheckForModuleDiscrepancy(CampaignEventModuleData serverComponent, CampaignEventModuleData clientComponent) =>
        CheckCampaign(serverComponent.selectedCampaign, clientComponent.selectedCampaign, Module + ".clientCurrentRun")
        | CommonDiscrepancyValidator.CompareEcBonus(clientComponent.ecBonus, serverComponent.ecBonus, Module)
        | Validate(clientComponent.ecBonusPayouts, serverComponent.ecBonusPayouts, Module + "ecBonusPayouts");

    /// <summary>
    /// Goes down two levels that may each be null, the selected campaign and its state. At each
    /// level two nulls end the check with false and a single null ends it with true, so the
    /// comparisons below need no null checks of their own.
    /// </summary>
    private static bool CheckCampaign(SelectedCampaignEventDataDto? server, SelectedCampaignEventDataDto? client, string logHint)
    {
        NumNulls nulls = NumberOfNulls(client, server, logHint);
        if (nulls.ShouldReturn()) return nulls.GetReturnResult();
        (SelectedCampaignEventStateDto? serverState, SelectedCampaignEventStateDto? clientState) = (server!.selectedCampaignState, client!.selectedCampaignState);
        // The hint grows with the depth, so that a warning shows the path to the value that
        // differs.
        logHint += ".selectedCampaignState";
        nulls = NumberOfNulls(clientState, serverState, logHint);
        if (nulls.ShouldReturn()) return nulls.GetReturnResult();
        return Validate(clientState!.points, serverState!.points, logHint + ".points")
            | CheckBattles(serverState.standardBattles, clientState.standardBattles, logHint + ".standardBattles")
            | CheckBattles(serverState.extremisBattles, clientState.extremisBattles, logHint + ".extremisBattles");
    }

    /// <summary>
    /// ValidateList compares by position, so both lists are sorted by node first. Server nodes 3, 1
    /// and client nodes 1, 3 both become 1, 3 and match; unsorted, each position would be reported.
    /// If the counts differ, only the counts are logged and no battle is compared.
    /// </summary>
    private static bool CheckBattles(List<CampaignEventBattleStateDto>? server, List<CampaignEventBattleStateDto>? client, string logHint)
    {
        return ValidateList(Sort(client), Sort(server), logHint, (server, client, hint) =>
            Validate(client.lightningVictory, server.lightningVictory, hint + ".lightningVictory") | Validate(client.stars, server.stars, hint + ".stars")
            | Validate(client.mastery, server.mastery, hint + ".mastery") | Validate(client.campaignNodeIndex, server.campaignNodeIndex, hint + ".campaignNodeIndex"));

        // Sorts into a new list, so the player's state keeps its order. Null stays null, which
        // ValidateList treats like an empty list.
        static List<CampaignEventBattleStateDto>? Sort(List<CampaignEventBattleStateDto>? battles) => battles?.OrderBy(battle => battle.campaignNodeIndex).ToList();
    }
}

public static class MowEventDiscrepancyValidator
{
    private const string Progress = "mowComponent.EventProgress";

    /// <summary>
    /// Progress is paired by unit, so its order does not matter, while the two lineups are compared
    /// by position: the same units in another order are a difference.
    /// </summary>
    public static bool CheckForMowEventDiscrepancy(MachinesOfWarEventModuleData serverComponent, MachinesOfWarEventModuleData clientComponent)
    {
        (MachinesOfWarEventModuleData server, MachinesOfWarEventModuleData client) = (serverComponent, clientComponent);
        return Validate(client.selectedUnitId, server.selectedUnitId, "mowComponent.selectedUnitId")
            | Validate(client.selectedTier, server.selectedTier, "mowComponent.selectedTier")
            | Validate(client.selectedUnitEventVersion, server.selectedUnitEventVersion, "mowComponent.selectedUnitEventVersion")
            | ValidateList(client.lastUsedLineup, server.lastUsedLineup, "mowComponent.lastUsedLineup")
            | ValidateList(client.lastRunStartLineup, server.lastRunStartLineup, "mowComponent.lastRunStartLineup")
            | CheckRun(server.currentRun, client.currentRun)
            | Validate(client.startedBattlesInCurrentRun, server.startedBattlesInCurrentRun, "mowComponent.startedBattlesInCurrentRun")
            | CheckPairs(
                server.eventProgress, client.eventProgress, progress => progress.unitId, progress => progress.unitId, ReportUnit, ReportUnit, CheckProgress)
            | CommonDiscrepancyValidator.CompareEcBonus(client.ecBonus, server.ecBonus, "mowComponent")
            | Validate(client.ecBonusPayouts, server.ecBonusPayouts, "mowComponent.ecBonusPayouts");

        // Serves units that only the server has as well as those that only the client has, so the
        // message does not say which side lacks the unit.
        static bool ReportUnit(MowEventProgressDto progress) => Report($"{Progress} for unit {progress.unitId}");
    }

    /// <summary>
    /// No run on either side is equal; a run on one side only is a difference, and its contents are
    /// not looked at.
    /// </summary>
    private static bool CheckRun(MoWEventCurrentTierStateDto? server, MoWEventCurrentTierStateDto? client)
    {
        NumNulls nulls = NumberOfNulls(client, server, "mowComponent.currentRun");
        if (nulls.ShouldReturn()) return nulls.GetReturnResult();
        return ValidateList(client!.levels, server!.levels, "currentRun.levels", CheckLevel)
            | Validate(client.completedBattleIndex, server.completedBattleIndex, "currentRun.completedBattleIndex")
            | ValidateList(client.claimedTieredRewards, server.claimedTieredRewards, "currentRun.claimedTieredRewards")
            | ValidateList(client.claimedNodesIndices, server.claimedNodesIndices, "currentRun.claimedNodesIndices");
    }

    /// <summary>
    /// ValidateList calls this with the server's level first and with the hint it was given, which
    /// does not contain the index. The index appears in the warning that ValidateList adds
    /// afterwards.
    /// </summary>
    private static bool CheckLevel(BattleLevelProgressDto server, BattleLevelProgressDto client, string logHint)
    {
        NumNulls nulls = NumberOfNulls(client.level, server.level, "currentRun.levels.level");
        // The parentheses keep the conditional apart from the comparisons after it. Without them
        // those would belong to its last branch and be skipped whenever a level is null. Enemies
        // are compared by their ToString text, so only what that text shows can count as a
        // difference.
        return (nulls.ShouldReturn() ? nulls.GetReturnResult() : CheckStars(server.level!, client.level!, "currentRun.levels.level.stars", "currentRun.levels.level.lightningVictory"))
            | ValidateList(ToTexts(client.enemies), ToTexts(server.enemies), "clientCurrentRun.levels.enemies")
            | Validate(client.nodeIndex, server.nodeIndex, logHint + ".nodeIndex") | Validate(client.completed, server.completed, logHint + ".completed");

        static List<string>? ToTexts(List<BattleEndHealthDto>? enemies) => enemies?.ConvertAll(enemy => enemy.ToString());
    }

    /// <summary>
    /// Pairs the tiers by number, not by position. A tier that one side lacks is a difference, just
    /// as a missing unit is.
    /// </summary>
    private static bool CheckProgress(MowEventProgressDto server, MowEventProgressDto client)
    {
        string? unit = server.unitId;
        return Validate(client.highestReachedTier, server.highestReachedTier, $"{Progress}.higestReachedTier for{client.unitId}")
            | CheckPairs(server.tiers, client.tiers, tier => tier.tier, tier => tier.tier, ReportTier, ReportTier, CheckTier);

        static bool ReportTier(MowEventTierProgressDto tier) => Report($"{Progress}.tier for tier {tier.tier}");

        // Local so that it can name the unit, which a tier does not know. The lambdas inside have
        // parameters named server and client too; there the names mean levels, not tiers.
        bool CheckTier(MowEventTierProgressDto server, MowEventTierProgressDto client)
        {
            int tier = server.tier;
            // The tier number is copied first because the lambdas hide the outer server. Levels
            // exist in two forms and both are compared: levelsV2 by key and levels by position.
            return ValidateDictionary($"{Progress}.tier.levelsV2", client.levelsV2, server.levelsV2, (server, client) => CheckStars(
                server, client, $"{Progress}.tier.levelsV2.stars for: {unit} tier: {tier}", $"{Progress}.tier.levelsV2.lightningVictory for: {unit} tier: {tier}"))
                | ValidateList(client.levels, server.levels, $"{Progress}.tier.levels for: {unit}", (server, client, _) => CheckStars(
                    server, client, $"{Progress}.tier.levels.stars for:{unit} tier:{tier}", $"{Progress}.tier.levels.lightningVictory for:{unit} tier:{tier}"));
        }
    }

    /// <summary>
    /// Both levels must be set; the callers and the collection helpers sort out nulls before. With
    /// 3 stars and false on the server against 2 and null on the client, two warnings are logged
    /// and the result is true.
    /// </summary>
    private static bool CheckStars(CampaignLevelPlayerStateDto server, CampaignLevelPlayerStateDto client, string starsHint, string victoryHint) =>
        Validate(client.stars, server.stars, starsHint) | Validate(client.lightningVictory, server.lightningVictory, victoryHint);
}

public static class ModifierModuleDiscrepancyValidator
{
    /// <summary>
    /// Modifiers are compared by position, so another order is a difference. The casts give null
    /// for modifiers that are not battle environment abilities, and for those only source and type
    /// are compared.
    /// </summary>
    public static bool CheckForModuleDiscrepancy(ModifierEventModuleData serverComponent, ModifierEventModuleData clientComponent) => ValidateList(
        clientComponent.modifiers, serverComponent.modifiers, $"modifier in module id: {serverComponent.uuid.GetStringValue()}", (server, client, hint) =>
            CheckAbility(server as ModifierConfig_BattleEnvironmentAbility, client as ModifierConfig_BattleEnvironmentAbility, hint)
            | Validate(client.source, server.source, hint + ".source") | Validate(client.type, server.type, hint + ".type"));

    // When only one of the modifiers is an ability, the caller finds the difference by comparing their types.
    private static bool CheckAbility(ModifierConfig_BattleEnvironmentAbility? server, ModifierConfig_BattleEnvironmentAbility? client, string hint) =>
        server != null && client != null
        && (Validate(client.abilityId, server.abilityId, hint + ".abilityId") | Validate(client.stack, server.stack, hint + ".stack")
            | Validate(client.target, server.target, hint + ".target") | CheckModes(server.gameModeRestrictions, client.gameModeRestrictions, hint + ".gameModeRestrictions"));

    /// <summary>
    /// Missing restrictions on one side only are a difference. The lists inside are compared in
    /// order, so A, B against B, A differs, whereas null and an empty list are equal.
    /// </summary>
    private static bool CheckModes(GameModeRestrictions? server, GameModeRestrictions? client, string hint)
    {
        NumNulls nulls = NumberOfNulls(client, server, hint);
        if (nulls.ShouldReturn()) return nulls.GetReturnResult();
        return ValidateList(client!.allowed, server!.allowed, hint + ".allowed") | ValidateList(client.disallowed, server.disallowed, hint + ".disallowed");
    }
}

public static class TrackerModuleDiscrepancyValidator
{
    /// <summary>
    /// Trackers are compared by position, and unequal counts end the check before any tracker is
    /// compared. Points of 10 against 12 give two warnings: one from Validate with the field, then
    /// one from ValidateList with the index of the tracker.
    /// </summary>
    public static bool CheckForModuleDiscrepancy(TrackerEventModuleData serverComponent, TrackerEventModuleData clientComponent) => ValidateList(
        clientComponent.trackers, serverComponent.trackers, $"tracker in module id: {serverComponent.uuid.GetStringValue()}", (server, client, hint) =>
            Validate(client.type, server.type, hint + ".type") | Validate(client.scope, server.scope, hint + ".scope")
            | Validate(client.points, server.points, hint + ".points") | Validate(client.locaKey, server.locaKey, hint + ".locaKey"));
}
