/*
 * Turns the restrictions of a battle mode into a tooltip with unit faces, factions and texts. Most
 * entry points collect unit ids, narrow that list in place by faction or grand alliance, and pass
 * it to CreateUnitData, which puts the units in order, drops duplicates and marks who can fight.
 * The outcome goes to ShowToolTipWithDeployableFactions or ShowToolTipWithDisallowedFactions,
 * which let CreateDynamicTooltips build the upper rows, append the factions and replace the
 * tooltip that is open. Filtering has to come before CreateUnitData, as units that a filter
 * removes vanish, while units that fail a usability check stay and are greyed out.
 */
using Engine;
using KalnMeta;
using UnitData = KalnClient.DynamicTooltipUnitGrid.UnitData;

namespace KalnClient;

/// <summary>
/// Tooltips that show by faces which heroes may fight in a battle: first the required ones, then those that the player can use, and greyed out those that are missing or were used already.
/// </summary>
public static class CharacterRestrictionTooltipsExtension
{
    /// <summary>A unit's id with its health. Two are equal when their ids are.</summary>
    public sealed class UnitIdWithHealth(string id, (int Remaining, int Maximum)? health = null) : IEquatable<UnitIdWithHealth>
    {
        public string Id { get; } = id;
        /// <summary>
        /// Null when no health is to be shown. CreateUnitData then counts the unit as alive.
        /// </summary>
        public (int Remaining, int Maximum)? Health { get; } = health;

        /// <summary>
        /// A plain id can stand where a unit with health is expected; it then has no health.
        /// </summary>
        public static implicit operator UnitIdWithHealth(string id) => new(id);
        /// <summary>
        /// Health is left out of the comparison on purpose: Distinct in CreateUnitData must
        /// recognise the same unit in several groups and keep its first entry.
        /// </summary>
        public bool Equals(UnitIdWithHealth? other) => other?.Id == Id;
        public override bool Equals(object? other) => Equals(other as UnitIdWithHealth);
        /// <summary>
        /// Has to rest on the id alone, like Equals, or Distinct would miss duplicates that differ
        /// in health.
        /// </summary>
        public override int GetHashCode() => Id.GetHashCode();
    }

    private static readonly Action<Localize> _forceDeploy = text => text.Show("UI/CharacterRestrictions_Tooltip_Addendum_ForceDeploy");

    /// <param name="locationIndex">The index of the battle; null for the whole campaign.</param>
    /// <param name="spawnpointAmount">The number of places on the board. If required heroes take all of them, the others are left out.</param>
    public static void ShowCharacterRestrictionForCampaign(
        this ITooltipManager tooltipManager, SceneObject source, ICampaignProgression campaignProgression, IUnitProgression unitProgression, int? locationIndex, int? spawnpointAmount)
    {
        // Without a battle, only the factions from the campaign's unlock conditions count and no
        // hero is required. If any step on the way to them is null, RequiredFactions is null too,
        // and Read then filters nothing.
        var restrictions = locationIndex is { } location ? campaignProgression.GetBattleRestrictions(location)
            : new() { RequiredFactions = campaignProgression.UnlockConditionsConfig?.requiredUnits?.allowedFactions };
        var (eligible, required, factions) = Read(unitProgression, restrictions);
        // With 3 required heroes and 3 places nobody else can join, so only the required faces
        // remain and the faction row disappears. A null spawnpointAmount equals no count, so
        // nothing is cleared then. Clearing is possible because Read hands out its own copies of
        // these two lists.
        if (required.Count == spawnpointAmount)
        {
            eligible.Clear();
            factions.Clear();
        }
        tooltipManager.ShowToolTipWithDeployableFactions(
            source, CreateUnitData(unitProgression, With(eligible), required), factions, required.Count > 0 ? _forceDeploy : null, spawnpointAmount: spawnpointAmount);
    }

    public static void ShowCharacterRestrictionForCampaignEvent(
        this ITooltipManager tooltipManager, SceneObject source, ICampaignEventProgression campaignEventProgression, IUnitProgression unitProgression, string campaignId,
        CampaignEventDifficultyMode? campaignEventDifficultyMode = null, CampaignEventBattleLocation? location = null)
    {
        // A battle takes precedence over the difficulty. With neither of them the restrictions are
        // null, which Read takes as none.
        var restrictions = location is { } battle ? campaignEventProgression.GetBattleRestrictions(battle, campaignId)
            : campaignEventDifficultyMode is { } mode ? campaignEventProgression.GetCampaignRestrictions(mode, campaignId) : null;
        var (eligible, required, factions) = Read(unitProgression, restrictions);
        // Only the Standard difficulty lends heroes. They are taken from the first of its battles,
        // whichever location was passed, and heroes that the player has unlocked are dropped, so
        // this list holds only ids that CreateUnitData would grey out. It is empty when there are
        // no battles.
        var lent = campaignEventDifficultyMode == CampaignEventDifficultyMode.Standard
            && campaignEventProgression.GetBattles(CampaignEventDifficultyMode.Standard, campaignId)?.Values.FirstOrDefault() is { } any
            ? campaignEventProgression.GetBorrowableUnits(any.Config, campaignId).FindAll(unit => !unitProgression.HasUnitUnlocked(unit.Id)).ConvertAll(unit => unit.Id) : [];
        // Heroes that are lent are named; if there are none, the required ones are.
        var named = lent.Count > 0 ? lent : required;
        // When true, the names go into the opening text above the faces, and the text below them
        // is omitted.
        var tellsOfLent = named.Count > 0 && campaignEventDifficultyMode == CampaignEventDifficultyMode.Standard;
        // Lent heroes are not unlocked, so their grey has to be taken away afterwards. Then they
        // are sorted: lent ones get 0, usable or required ones 1, and other greyed ones 2; OrderBy
        // is stable, so the order of CreateUnitData remains within each group. A lent hero that is
        // neither eligible nor required is not added here. The text below appears only for
        // required heroes without an opening, and differs between the whole event and a single
        // battle.
        tooltipManager.ShowToolTipWithDeployableFactions(
            source, [.. CreateUnitData(unitProgression, With(eligible), required).Select(unit => lent.Contains(unit.UnitId) ? unit with { IsGreyedOut = false } : unit)
                .OrderBy(unit => lent.Contains(unit.UnitId) ? 0 : unit.IsGreyedOut && !unit.IsMustDeploy ? 2 : 1)],
            factions, tellsOfLent || required.Count == 0 ? null : location == null ? text => text.Show("CampaignEvents/Ce_Tooltip_CharacterRestrictions_Owned") : _forceDeploy,
            opening: tellsOfLent ? text => text.Show("CampaignEvents/Ce_Tooltip_CharacterRestrictions_ExtraInfo", ("HEROES", string.Join(", ", named.Select(KalnLocalization.Units.UnitShortName)))) : null);
    }

    /// <param name="exhaustedUnits">The ids of heroes that have already fought in this war.</param>
    public static void ShowCharacterRestrictionForGuildWars(this ITooltipManager tooltipManager, SceneObject source, ICollection<string> exhaustedUnits, IUnitProgression unitProgression) =>
        tooltipManager.ShowToolTipWithDeployableFactions(
            source, CreateUnitData(unitProgression, With(unitProgression.GetUnlockedUnitIds()), canUseConstraint: id => !exhaustedUnits.Contains(id)),
            unitProgression.GetIdsOfUnlockableFactions(), KalnLocalization.GuildWars.BPP_DeploymentRestrictions_Disclaimer);

    /// <param name="selectedMachineOfWar">The machine of war; null for the one that is chosen for the event.</param>
    public static void ShowCharacterRestrictionForMachinesOfWarEvent(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, IMachinesOfWarEventProgression machinesOfWarEventProgression,
        IUnitModel? selectedMachineOfWar, bool showHealth, int? tierIndex)
    {
        // With neither a given nor a chosen machine there is nothing to explain, and a tooltip
        // that is already open stays.
        if ((selectedMachineOfWar?.Id ?? machinesOfWarEventProgression.GetChosenUnit()) is not { } machine) return;
        // Without showHealth every unit has null health and so counts as alive, which leaves the
        // sorting below without effect.
        var units = machinesOfWarEventProgression.GetAvailableUnits(tierIndex, machine)
            .Select(unit => new UnitIdWithHealth(unit.UnitModel.Id, showHealth ? (unit.RemainingHealth, unit.MaxHealth) : null));
        // True sorts before false in descending order, so units with no health left move to the
        // end while the others keep their order.
        tooltipManager.ShowToolTipWithDeployableFactions(
            source, [.. CreateUnitData(unitProgression, units).OrderByDescending(unit => unit.IsAlive)], [.. machinesOfWarEventProgression.GetAllowedFactions(machine)],
            text => text.Show("UI/MoW_Event_StartConfirmationPopup_Tooltip_CharacterRestrictionsDisclaimer"));
    }

    /// <summary>
    /// Heroes that fail the power check of the tier remain visible but greyed out, as the check is
    /// passed on as a usability test and not as a filter. The required power is read once, for the
    /// text below the faces.
    /// </summary>
    public static void ShowCharacterRestrictionForWavesBattle(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, IWavesProgression wavesProgression, int trackIndex, int tierIndex,
        ArrowPosition arrowPosition = ArrowPosition.Down)
    {
        var power = wavesProgression.GetMinHeroPowerRequiredToPlayTier(trackIndex, tierIndex);
        tooltipManager.ShowAlliance(
            source, unitProgression, wavesProgression.GetGrandAllianceId(trackIndex), id => wavesProgression.IsUnitWithEnoughPower(id, trackIndex, tierIndex),
            (text, alliance) => KalnLocalization.Tooltips.BattlePreviewPopup_Waves_TooltipAddendum(text, alliance, power), arrowPosition);
    }

    /// <summary>
    /// Without a usability test, only heroes that the player has not unlocked are greyed out.
    /// </summary>
    public static void ShowCharacterRestrictionTreasureBeach(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, ITreasureBeachProgression treasureBeachProgression, int trackIndex,
        ArrowPosition arrowPosition = ArrowPosition.Down) =>
        tooltipManager.ShowAlliance(
            source, unitProgression, treasureBeachProgression.GetGrandAllianceId(trackIndex), null, KalnLocalization.Tooltips.CharacterRestriction_Addendum_Alliance, arrowPosition);

    /// <param name="eventHeroId">The hero that has to fight, and is lent to players who don't have it; null while the event has not begun.</param>
    public static void ShowCharacterRestrictionLinearHeroEvent(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, string? eventHeroId, List<string> allowedFactions,
        ArrowPosition arrowPosition = ArrowPosition.Down)
    {
        var eligible = AllReleased(unitProgression);
        // Unlike in Read, an empty list of factions is not taken as no restriction here: it
        // removes all units, and only the event hero can remain.
        FilterListToOnlyUnitWithFaction(unitProgression, eligible, allowedFactions);
        // Passing the event hero as required puts it first and shows it even if its faction was
        // filtered out. With showRequiredAsEligible it is not greyed out for players who lack it.
        tooltipManager.ShowToolTipWithDeployableFactions(
            source, CreateUnitData(unitProgression, With(eligible), eventHeroId == null ? null : [eventHeroId], showRequiredAsEligible: true), allowedFactions, _forceDeploy, arrowPosition);
    }

    /// <summary>Shows which factions may not fight. Factions that are not released yet are left out.</summary>
    public static void ShowCharacterRestrictionWithDisallowedFaction(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, List<string> disallowedFactions, ArrowPosition arrowPosition = ArrowPosition.Down,
        List<string>? requiredUnits = null, bool excludeMachinesOfWar = false)
    {
        // FindAll makes a new list, so the caller's one stays unchanged.
        var disallowed = disallowedFactions.FindAll(unitProgression.IsFactionUnlocked);
        if (disallowed.Count == 0)
        {
            tooltipManager.ShowCharacterRestrictionWithAllFactions(source, unitProgression, arrowPosition);
            return;
        }
        // AllReleased would drop machines of war in any case; here the caller decides, and by
        // default they stay.
        var eligible = unitProgression.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar);
        FilterListWithDisallowedFactions(unitProgression, eligible, disallowed);
        // Required units are added after the filter, so they appear even if their faction is
        // disallowed.
        tooltipManager.ShowToolTipWithDisallowedFactions(source, CreateUnitData(unitProgression, With(eligible), requiredUnits, showRequiredAsEligible: true), disallowed, arrowPosition);
    }

    /// <summary>
    /// Shows no faces, as nobody is excluded: only the unlockable factions and a text that says so.
    /// </summary>
    public static void ShowCharacterRestrictionWithAllFactions(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, ArrowPosition arrowPosition = ArrowPosition.Down) =>
        tooltipManager.ShowDynamicTooltip(source, arrowPosition, new DynamicTooltipDefinition().AddTitle("UI/CharacterRestrictions_Tooltip_Header").AddSeparator()
            .Add(new DynamicTooltipAllowedFactions(unitProgression.GetIdsOfUnlockableFactions())).AddSeparator()
            .AddDescription(text => text.Show("UI/CharacterRestrictions_Tooltip_Addendum_NoRestrictions")), replaceExistingTooltip: true);

    /// <param name="addendum">A text below the heroes; null for none.</param>
    /// <param name="opening">A text above the heroes, for what has to be read first: below many faces it would not be noticed. Null for none.</param>
    public static void ShowToolTipWithDeployableFactions(
        this ITooltipManager tooltipManager, SceneObject source, List<UnitData> deployableUnitIds, List<string> factions, Action<Localize>? addendum = null,
        ArrowPosition arrowPosition = ArrowPosition.Down, int? spawnpointAmount = null, Action<Localize>? opening = null)
    {
        var rows = CreateDynamicTooltips(deployableUnitIds, spawnpointAmount, opening);
        // Each optional block brings its own separator, so that a missing one leaves no stray
        // line.
        if (factions.Count > 0) rows.AddSeparator().Add(new DynamicTooltipAllowedFactions(factions));
        if (addendum != null) rows.AddSeparator().AddDescription(addendum);
        tooltipManager.ShowDynamicTooltip(source, arrowPosition, rows, replaceExistingTooltip: true);
    }

    /// <summary>
    /// The faces are still those that may fight; only the faction row names the forbidden ones. It
    /// is left out when the list is null or empty.
    /// </summary>
    public static void ShowToolTipWithDisallowedFactions(
        this ITooltipManager tooltipManager, SceneObject source, List<UnitData> deployableUnitIds, List<string>? disallowFaction, ArrowPosition arrowPosition = ArrowPosition.Down,
        int? spawnpointAmount = null)
    {
        var rows = CreateDynamicTooltips(deployableUnitIds, spawnpointAmount);
        if (disallowFaction is { Count: > 0 }) rows.AddSeparator().Add(new DynamicTooltipDisallowedFactions(disallowFaction));
        tooltipManager.ShowDynamicTooltip(source, arrowPosition, rows, replaceExistingTooltip: true);
    }

    /// <param name="canUseConstraint">Tells whether a hero can fight; null when all of the player's heroes can.</param>
    /// <param name="showRequiredAsEligible">Whether required heroes are shown normally even if the player does not have them.</param>
    public static List<UnitData> CreateUnitData(
        IUnitProgression unitProgression, IEnumerable<UnitIdWithHealth> eligibleCharacters, List<string>? requiredUnits = null, Func<string, bool>? canUseConstraint = null,
        bool showRequiredAsEligible = false)
    {
        // The sequence is walked twice below and callers pass lazy queries, so it is read once
        // into an array.
        UnitIdWithHealth[] eligible = [.. eligibleCharacters];
        // Required units come first, then usable ones, then all eligible ones again. Distinct
        // keeps the first entry of each id, so the last group only adds those that cannot fight.
        // With C required and A (locked), B and C (both unlocked) eligible, the order is C, B, A.
        return [.. With(requiredUnits ?? []).Concat(eligible.Where(unit => CanFight(unit.Id))).Concat(eligible).Distinct().Select(unit =>
        {
            var isRequired = requiredUnits?.Contains(unit.Id) == true;
            // Being alive and being greyed out are independent: an unlocked hero with health (0,
            // 500) is not alive, yet not greyed out. Null health counts as alive.
            return new UnitData(unit.Id, unit.Health is not { Remaining: <= 0 }, !CanFight(unit.Id) && !(isRequired && showRequiredAsEligible), isRequired, unit.Health);
        })];

        // The constraint is asked only about unlocked units. A null constraint gives null, which
        // differs from false, so that being unlocked is enough.
        bool CanFight(string id) => unitProgression.HasUnitUnlocked(id) && canUseConstraint?.Invoke(id) != false;
    }

    /// <summary>
    /// Builds the part that both kinds of tooltip share, and returns the definition so that the
    /// callers can append their factions and texts to it.
    /// </summary>
    public static DynamicTooltipDefinition CreateDynamicTooltips(List<UnitData> deployableUnitIds, int? spawnpointAmount, Action<Localize>? opening = null)
    {
        var rows = new DynamicTooltipDefinition().AddTitle("UI/CharacterRestrictions_Tooltip_Header");
        if (spawnpointAmount is { } places) rows.AddDescription(text => KalnLocalization.Ui.BattlePreviewPopup_Spawnpoints(text, places));
        if (opening != null) rows.AddDescription(opening);
        rows.AddSeparator();
        // Without units, one line of information replaces both the heading and the grid.
        return deployableUnitIds.Count == 0 ? rows.AddInfo("UI/CampaignRestrictionInfoTooltip_NoDeployableUnits")
            : rows.AddDescription(text => text.Show("UI/CharacterRestrictions_Tooltip_Titel_Deployment")).Add(new DynamicTooltipUnitGrid(deployableUnitIds));
    }

    public static void FilterListWithDisallowedFactions(IUnitProgression unitProgression, List<string> eligibleCharacters, List<string> disallowedFaction) =>
        eligibleCharacters.RemoveAll(id => disallowedFaction.Contains(FactionOf(unitProgression, id)));

    /// <summary>
    /// Changes the given list. A unit without properties is removed, as null does not equal the
    /// alliance.
    /// </summary>
    public static void FilterListToOnlyUnitWithGrandAlliance(IUnitProgression unitProgression, List<string> eligibleCharacters, string restrictedGrandAlliance) =>
        eligibleCharacters.RemoveAll(id => unitProgression.GetPropertiesForUnit(id)?.GrandAllianceId != restrictedGrandAlliance);

    public static void FilterListToOnlyUnitWithFaction(IUnitProgression unitProgression, List<string> eligibleCharacters, List<string> restrictionsRequiredFactions) =>
        eligibleCharacters.RemoveAll(id => !restrictionsRequiredFactions.Contains(FactionOf(unitProgression, id)));

    /// <summary>
    /// Common path of the waves and treasure beach tooltips. The filter decides which heroes
    /// appear, canUse which of them are greyed out, and the addendum gets the alliance so that its
    /// text can name it.
    /// </summary>
    private static void ShowAlliance(
        this ITooltipManager tooltipManager, SceneObject source, IUnitProgression unitProgression, string alliance, Func<string, bool>? canUse, Action<Localize, string> addendum,
        ArrowPosition arrowPosition)
    {
        var eligible = AllReleased(unitProgression);
        FilterListToOnlyUnitWithGrandAlliance(unitProgression, eligible, alliance);
        tooltipManager.ShowToolTipWithDeployableFactions(
            source, CreateUnitData(unitProgression, With(eligible), canUseConstraint: canUse), unitProgression.GetFactionsFromGrandAlliance(alliance), text => addendum(text, alliance), arrowPosition);
    }

    private static (List<string> Eligible, List<string> Required, List<string> Factions) Read(IUnitProgression unitProgression, CampaignBattleRestrictions? restrictions)
    {
        var eligible = AllReleased(unitProgression);
        // An empty list means no restriction. Without the check on its count, the filter would
        // remove every unit.
        if (restrictions?.RequiredFactions is { Count: > 0 } factions) FilterListToOnlyUnitWithFaction(unitProgression, eligible, factions);
        // The factions are copied because a caller may clear them. The required units are passed
        // on as they are, so callers must only read them.
        return (eligible, restrictions?.RequiredUnits ?? [], [.. restrictions?.RequiredFactions ?? []]);
    }

    /// <summary>
    /// Locked heroes are included, as they are to be shown greyed out. The copy lets the filters
    /// and callers remove entries without touching the list of the progression.
    /// </summary>
    private static List<string> AllReleased(IUnitProgression unitProgression) => [.. unitProgression.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: true)];
    private static IEnumerable<UnitIdWithHealth> With(IEnumerable<string> ids) => ids.Select(id => new UnitIdWithHealth(id));
    private static string FactionOf(IUnitProgression unitProgression, string id) => unitProgression.GetPropertiesForUnit(id)?.FactionId ?? "";
}
