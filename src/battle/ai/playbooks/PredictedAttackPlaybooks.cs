/*
 * Predicts what attack abilities would do, so that the AI can weigh them by their damage. For one
 * caster position and target, MakeDamagePredictions returns a list of damage events; some
 * playbooks add heal or effect events, where a negative heal stands for lost health. The UseWhen
 * value given to the base class and the ShouldExecute overrides govern when an ability is allowed,
 * while the custom and position utilities add worth that damage does not show. Predictions refer
 * to the position passed in, which may differ from where the caster stands.
 * SorcerousFacadePlaybook also keeps a cached value between positions, which ResetCaches clears.
 */
using KalnCore;

namespace KalnBattle.AI;

// Attacks of the current roster that are scored by the damage they would deal.

/// <summary>Part of the shells land at random around the target tile.</summary>
public sealed class BasiliskBarragePlaybook()
    : ComparablePlaybook<BasiliskBarrageAbility>(ActiveAbilityType.BasiliskBarrage, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// Joins three groups of shells that differ in number and possible tiles. The guaranteed ones
    /// have the target as their only place, the others a wider selection.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var context = new AbilityEntities(caster: caster, target: target);
        return
        [
            .. Shells(Ability.GetNumShellsMiss(), Ability.GetPossibleTargetTilesMiss()),
            .. Shells(Ability.GetNumShellsMaybe(), Ability.GetPossibleTargetTilesMaybe()),
            .. Shells(Ability.GetNumShellsGuaranteed(), DSL.Entity(target)),
        ];

        List<ProbableDamageEvent> Shells(IAmountFormula number, ITargetsSelector selector)
        {
            int shells = number.CalculateAverage(context);
            // A group without shells adds no events and skips the tile selection.
            if (shells <= 0) return [];
            var tiles = selector.Select(context with { TargetTiles = target.GetTiles(State) });
            // The last argument is the expected number of shells for each tile: 3 shells over 6
            // tiles give 0.5. The cast keeps the fraction, which integer division would cut to 0,
            // and Math.Max avoids dividing by zero when no tile is found.
            return GenerateMultiHitAttackPredictionsOnEach(
                caster, casterPosition, tiles, Ability.GetDamagePerShell(abilityState), Ability.GetHitsPerShell(), Ability.GetDamageProfile(),
                (Fix64)shells / Math.Max(tiles.Count, 1));
        }
    }
}

/// <summary>
/// Strikes the target and the units adjacent to it with the same damage and number of hits, so a
/// neighbour weighs as much as the target itself.
/// </summary>
public sealed class BladeOfOstrevanPlaybook() : ComparablePlaybook<BladeOfOstrevanAbility>(ActiveAbilityType.BladeOfOstrevan)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateMultiHitAttackPredictionsOnEach(
        caster, casterPosition, [target, .. Ability.GetAdjacentTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target))],
        Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
}

public sealed class BrazierOfHolyFirePlaybook() : ComparablePlaybook<BrazierOfHolyFireAbility>(ActiveAbilityType.BrazierOfHolyFire)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The number of hits depends on the target, so it is averaged in a context that names it.
        // The caster fills the roles of actor and owner too, for formulas that refer to those.
        int hits = Ability.GetNumberOfHits(DSL.Entity(target)).CalculateAverage(new AbilityEntities(caster: caster, actor: caster, owner: caster, target: target));
        return GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), hits, Ability.GetDamageProfile());
    }
}

public sealed class BringerOfDespairPlaybook()
    : ComparablePlaybook<BringerOfDespairAbility>(ActiveAbilityType.BringerOfDespair, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        var profile = Ability.GetDamageProfile();
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsToMainTarget(), profile);
        // Carries the tile of the evaluated position, so that the bonus target is looked for from
        // there.
        var context = new AbilityEntities(caster: caster, owner: caster, target: target, casterTile: casterPosition.MainTile);
        // At most one bonus target is added, with the same damage and profile but its own number
        // of hits. If the selector finds none, the main target's events stand alone.
        if (Ability.GetValidBonusTargets().SelectUnit(context) is { } bonus)
            events.AddRange(GenerateMultiHitAttackPredictions(caster, casterPosition, bonus, amount, Ability.GetHitsToBonusTarget(), profile));
        return events;
    }
}

public sealed class CrushingClawsPlaybook() : ComparablePlaybook<CrushingClawsAbility>(ActiveAbilityType.CrushingClaws, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        // The neighbours are selected for the evaluated position and target. They share the damage
        // amount with the target and differ from it in the number of hits.
        var adjacent = GetEntitiesFromSelector(Ability.GetAdjacentDamageTargetsUnits(), caster, casterPosition, target);
        return
        [
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain()),
            .. GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, adjacent, amount, Ability.GetHitsAdjacent()),
        ];
    }
}

/// <summary>Also likes to cover enemies with the area, whatever the damage.</summary>
public sealed class DaemonicOrdnancePlaybook() : ComparablePlaybook<DaemonicOrdnanceAbility>(ActiveAbilityType.DaemonicOrdnance)
{
    /// <summary>
    /// Added for each tile of the area that holds an enemy, on top of the damage.
    /// </summary>
    private const int UtilityPerEnemy = 10;

    /// <summary>
    /// Allows a caster that has no tile. The code below passes the position on and does not read
    /// its main tile.
    /// </summary>
    public override bool CanHandleNullCasterTile => true;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = new List<ProbableDamageEvent>();
        // The selector decides who can be damaged, so the list may hold several units, or none if
        // it finds nobody.
        foreach (var unit in GetEntitiesFromSelector(Ability.GetAllDamageableTargets(), caster, casterPosition, target))
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, unit, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits()));
        return events;
    }

    /// <summary>
    /// Three tiles with enemies give 30, even if the predicted damage is small. Tiles are counted
    /// and not units, so an enemy that covers two tiles of the area counts twice.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int enemies = 0;
        foreach (var tile in Ability.GetTargetAreaTiles().SelectTiles(new AbilityEntities(caster: caster, target: target)))
            if (tile.GetUnit(State).IsEnemy(caster, State)) enemies++;
        return UtilityPerEnemy * enemies;
    }
}

/// <summary>Strikes a second enemy if the first dies.</summary>
public sealed class ExecutionerPlaybook() : ComparablePlaybook<ExecutionerAbility>(ActiveAbilityType.Executioner)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = Strike(target);
        // The second strike is predicted only if the first kills even at its minimum. With 40
        // health, two events of at least 15 each give 30 and end here, while two of at least 20
        // reach 40 and go on. The count is checked first because events[0] needs an entry.
        if (events.Count == 0 || events.Sum(strike => strike.DamagePrediction.HealthDamageWithBlock.Min) < events[0].DamagePrediction.CurrentHealth) return events;
        // Gives the target's tile instead of the target, so the other enemy is searched around the
        // place and not around a unit that would be dead by then. The target must have a main
        // tile.
        var context = new AbilityEntities(caster: caster, targetTiles: [target.GetMainTile(State)!]);
        // Takes at most one other enemy. If there is none, the list keeps just the first strike.
        if (DSL.First(Ability.GetPotentialOtherTarget(), 1).SelectUnit(context) is { } other) events.AddRange(Strike(other));
        return events;

        // Used for both victims, so the second receives the same damage, average number of hits
        // and profile as the first.
        List<ProbableDamageEvent> Strike(IEntity unit) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, unit, Ability.GetDamage(abilityState), Ability.GetHits().CalculateAverage(new AbilityEntities(caster: caster)),
            DamageProfileType.Psychic);
    }
}

/// <summary>
/// The ability's own selector names who is struck, with the target as its reference, so the events
/// can cover more units than the target.
/// </summary>
public sealed class ExplosivePresentsPlaybook() : ComparablePlaybook<ExplosivePresentsAbility>(ActiveAbilityType.ExplosivePresents)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, Ability.GetTargets(), Ability.GetDamage(abilityState));
}

/// <summary>
/// Predicts the hits on the target alone, and leaves to UseWhen.Worthwhile whether they justify the
/// use.
/// </summary>
public sealed class FlailSwingPlaybook() : ComparablePlaybook<FlailSwingAbility>(ActiveAbilityType.FlailSwing, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}

public sealed class FragBombPlaybook() : ComparablePlaybook<FragBombAbility>(ActiveAbilityType.FragBomb, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        // Selected around the target without a caster tile. Target and neighbours take the same
        // damage amount, but each group has its own number of hits.
        var adjacent = Ability.GetAdjacentTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target));
        return
        [
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetNumHitsToTarget()),
            .. GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, adjacent, amount, Ability.GetNumHitsToAdjacent()),
        ];
    }
}

/// <summary>Weighs the health that the shots cost the caster.</summary>
public sealed class PokkaPokkaPokkaPlaybook() : ComparablePlaybook<PokkaPokkaPokkaAbility>(ActiveAbilityType.PokkaPokkaPokka, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// The number of hits is a formula, so its average for this caster goes into the prediction and
    /// not a rolled value.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateMultiHitAttackPredictions(
        caster, casterPosition, target, Ability.GetHitDamage(abilityState), Ability.GetNumHits().CalculateAverage(new AbilityEntities(caster: caster)),
        Ability.GetDamageProfile());

    /// <summary>
    /// Turns the health to lose into a heal of negative amount on the caster. A loss of 10 enters
    /// as -10 and lowers the total, so the shots must be worth more than they cost.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, caster, DSL.Caster, DSL.Negative(Ability.GetHealthToLose()));
}

/// <summary>All grenades at once on the target. Who else is near counts for nothing.</summary>
public sealed class ShardgaleGrenadeLauncherPlaybook()
    : ComparablePlaybook<ShardgaleGrenadeLauncherAbility>(ActiveAbilityType.ShardgaleGrenadeLauncher, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.Config.GetVariableForLevel(AbilityVariableType.maxDmg, abilityState);
        // Folds all hits into one attack by multiplying the amount: 20 damage and 3 hits become a
        // single prediction of 60. The result is therefore one event and not one for each hit, and
        // it rests on maxDmg, the upper value for the level.
        return [new(target, Query.GetAttackPrediction(
            caster, target, casterPosition, ActiveAbilityType, amount * Ability.GetHits(), damageProfileType: Ability.GetDamageProfile()))];
    }
}

public sealed class ShardgalePlaybook() : ComparablePlaybook<ShardgaleAbility>(ActiveAbilityType.Shardgale, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState, isPrediction: true);
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain(), Ability.GetDamageProfile());
        var secondary = GetEntitiesFromSelector(Ability.GetPossibleSecondaryTargets(), caster, casterPosition, target);
        // Without secondary targets the main hits are all there is, and the division below would
        // have a zero divisor.
        if (secondary.Count == 0) return events;
        // More grenades than tiles: each tile is struck more than once.
        var probability = (Fix64)Ability.GetNumSecondaryTargets() / secondary.Count;
        // The secondary hits are weighted by that share: 3 grenades among 6 units count 0.5 for
        // each of them, 3 among 2 count 1.5. The cast to Fix64 comes before the division, as
        // integers would give 0 and 1.
        events.AddRange(GenerateMultiHitAttackPredictionsOnEach(
            caster, casterPosition, secondary, amount, Ability.GetHitsAdjacent(), Ability.GetDamageProfile(), probability));
        return events;
    }
}

/// <summary>Two blows, after which the caster has a given health.</summary>
public sealed class UlcrathPlaybook() : ComparablePlaybook<UlcrathAbility>(ActiveAbilityType.Ulcrath, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// Both blows fall on the same target, each with its own damage, hits and profile. Their events
    /// stand side by side in one list, so their utility adds up.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttack1Damage(abilityState), Ability.GetAttack1Hits(), Ability.GetAttack1DamageProfile()),
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttack2Damage(abilityState), Ability.GetAttack2Hits(), Ability.GetAttack2DamageProfile()),
    ];

    /// <summary>
    /// Describes the change from the present health to the resulting one as a heal. With 30 health
    /// and a result of 50 it is 20, a gain; with 80 health it is -30, a loss that speaks against
    /// the ability.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(
            caster, casterTile, caster, DSL.Caster, DSL.Difference(Ability.GetResultHP(abilityState), DSL.StatAmount(DSL.Owner, StatType.Health)));
}

/// <summary>Softens enemies up. With only one in reach it leaves the kill to others.</summary>
public sealed class WelmarisCherubPlaybook() : ComparablePlaybook<WelmarisCherubAbility>(ActiveAbilityType.WelmarisCherub)
{
    /// <summary>
    /// With two or more eligible targets from this position the ability is always allowed. With
    /// fewer, it is allowed only if none of the predicted strikes might kill. The utility passed in
    /// is not consulted, and the base check is not called.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility)
    {
        return GetEligibleTargetsForNormalAttack(caster, casterPosition).Count >= 2
            || !MakeDamagePredictions(caster, casterPosition, target, GetAbilityState(caster)).Exists(strike => strike.DamagePrediction.MightBeKill);
    }

    /// <summary>
    /// A constant 1 on top of the damage, so that a weak attack still has some worth.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}

public sealed class GreatFrostAxePlaybook() : ComparablePlaybook<GreatFrostAxeAbility>(ActiveAbilityType.GreatFrostAxe, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// Uses minDmg for the level as a fixed amount, so the prediction has no spread of its own
    /// before the hits are worked out.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, GetAbilityState(caster))),
            Ability.GetHits(), Ability.GetDamageProfile());
}

/// <summary>Kept for enemies that have brought summons.</summary>
public sealed class HadesAutocannonsPlaybook() : ComparablePlaybook<HadesAutocannonsAbility>(ActiveAbilityType.HadesAutocannons)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// One enemy with the Summon trait anywhere is enough; it need not be in reach or be the
    /// target. Enemies are those of the caster's current owner. The utility of the attack plays no
    /// part here.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        Query.GetAllEnemiesOf(caster.GetCurrentOwnerEntityId()).Any(enemy => enemy.HasTrait(UnitTrait.Summon));

    /// <summary>
    /// All units that the selector yields for this position are struck alike, so the result grows
    /// with their number.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictionsOnEach(
            caster, casterPosition, GetEntitiesFromSelector(Ability.GetAllTargets(), caster, casterPosition, target),
            Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits());
}

public sealed class HarbingerOfDestructionPlaybook()
    : ComparablePlaybook<HarbingerOfDestructionAbility>(ActiveAbilityType.HarbingerOfDestruction, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Selects with random: false, which keeps the choice of additional targets out of chance
        // while positions are compared. They then take the same damage and hits as the target.
        var others = Ability.GetAdditionalTargets(DSL.Target, random: false).SelectUniqueUnits(new AbilityEntities(caster: caster, target: target));
        return GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, [target, .. others], Ability.GetDamage(abilityState), Ability.GetHits());
    }
}

public sealed class HellfireShellsPlaybook() : ComparablePlaybook<HellfireShellsAbility>(ActiveAbilityType.HellfireShells, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Only a target with the BigTarget trait draws the extra hits, which come from the
        // ability's configuration. For others the number stays at GetHits().
        int extraHits = target.HasTrait(UnitTrait.BigTarget) ? Ability.Config.GetNumberConstant(AbilityConstantType.extraHit) : 0;
        return GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState)),
            Ability.GetHits() + extraHits);
    }
}

public sealed class IncendiaryShellsPlaybook()
    : ComparablePlaybook<IncendiaryShellsAbility>(ActiveAbilityType.IncendiaryShells, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// Passes random: false to get the damage as a range and not as a rolled amount, so that
    /// repeated evaluations of a target agree.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamageRange(abilityState, random: false), Ability.GetNumberOfHits(), Ability.GetDamageProfile());
}

/// <summary>Grows with each attack that the caster has made.</summary>
public sealed class MartialInspirationPlaybook() : ComparablePlaybook<MartialInspirationAbility>(ActiveAbilityType.MartialInspiration)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState);
        int percentage = Ability.Config.GetVariableForLevel(AbilityVariableType.extraDmgPct, abilityState);
        // A caster without a UnitComponent counts as having made no attacks, which leaves the
        // damage at its base amount.
        int attacks = caster.TryGetComponent(out UnitComponent? unit) ? unit.TotalAttacksMade : 0;
        // Each earlier attack adds the percentage once: at 10 percent and 3 attacks the modifier
        // is (30 + 100) / 100 = 1.3. The cast to Fix64 keeps the fraction, which integer division
        // would cut to 1.
        int damage = (int)DamageCalculations.CalculateBaseDamageWithModifiers(amount, (Fix64)(percentage * attacks + 100) / 100);
        // All the growth is in the damage, so a single hit is predicted.
        return [new(target, Query.GetMultiHitAttackPrediction(
            caster, target, casterPosition, ActiveAbilityType, damage, Ability.GetDamageProfileOrDefault(DamageProfileType.None), 1))];
    }
}

public sealed class RenskethPlaybook() : ComparablePlaybook<RenskethAbility>(ActiveAbilityType.Rensketh)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Averaged once and used for the target and for the surrounding units. The two groups
        // differ in damage and not in hits or profile.
        int hits = Ability.GetHits().CalculateAverage(new AbilityEntities(caster: caster));
        return
        [
            .. GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetInitialDamageAmount(abilityState), hits, DamageProfileType.HeavyRound),
            .. GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetSurroundingUnits(), Ability.GetSurroundingDamageAmount(abilityState), hits,
                DamageProfileType.HeavyRound),
        ];
    }
}

/// <summary>Likes room for decoys around the caster.</summary>
public sealed class MightFromBelowPlaybook() : ComparablePlaybook<MightFromBelowAbility>(ActiveAbilityType.MightFromBelow)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());

    /// <summary>
    /// Rates the position itself and not a target: the number of tiles where something could spawn,
    /// times a configured value. With four such tiles and a value of 2 it adds 8. The evaluated
    /// tiles are used, so moving into the open raises the score.
    /// </summary>
    protected override Fix64 CalculateCasterPositionUtility(IEntity caster, UnitPosition casterPosition, AbilityState abilityState) =>
        Ability.GetPossibleSpawnTiles().Count(new AbilityEntities(caster: caster, casterTiles: casterPosition.Tiles))
            * GetUtilityValue("MIGHTFROMBELOW_ExistingAdjacentDecoy");
}

/// <summary>Strikes the target, those around it, and those around them.</summary>
public abstract class APlagueWindPlaybook<TAbility>(ActiveAbilityType activeAbilityType, UseWhen useWhen)
    : ComparablePlaybook<TAbility>(activeAbilityType, useWhen) where TAbility : PlagueWind
{
    /// <summary>
    /// The order matters, as each ring is built from the ones before: the second needs the target,
    /// and the third needs both. The selectors are not evaluated here, so callers can do that with
    /// their own context.
    /// </summary>
    protected (TargetsSelector Target, TargetsSelector Second, TargetsSelector Third) GetRings()
    {
        var target = Ability.GetTarget();
        var second = Ability.GetTargets2(target);
        return (target, second, Ability.GetTargets3(target, second));
    }

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var rings = GetRings();
        return
        [
            .. Strike(rings.Target, Ability.GetDamage1(abilityState)), .. Strike(rings.Second, Ability.GetDamage2(abilityState)),
            .. Strike(rings.Third, Ability.GetDamage3(abilityState)),
        ];

        // Applies one ring's damage to all whom its selector finds from the target. Hits and
        // profile are the same for the three rings, and a ring without units adds nothing.
        List<ProbableDamageEvent> Strike(TargetsSelector ring, IAmountFormula damage) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, ring, damage, Ability.GetHits(), Ability.GetDamageProfile());
    }
}

/// <summary>
/// Uses the ring predictions as they are; only the ability and the condition for use are set here.
/// </summary>
public sealed class PlagueWindPlaybook() : APlagueWindPlaybook<PlagueWindAbility>(ActiveAbilityType.PlagueWind, UseWhen.Worthwhile);

/// <summary>Likes to reach Thessiks.</summary>
public sealed class GavrusksPlagueWindPlaybook() : APlagueWindPlaybook<GavrusksPlagueWindAbility>(ActiveAbilityType.GavrusksPlagueWind, UseWhen.Always)
{
    /// <summary>
    /// Adds 1 for each unit with the Thessik trait that the three rings reach, whichever ring it is
    /// in. The rings are the same as in the damage prediction, so both speak of the same area.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        var rings = GetRings();
        return DSL.UnitsWithTrait(rings.Target + rings.Second + rings.Third, UnitTrait.Thessik)
            .SelectAllUnits(new AbilityEntities(caster: caster, actor: caster, target: target)).Count;
    }
}

/// <summary>Pushes the target, the better the worse its new place is.</summary>
public sealed class MortisRoundPlaybook() : ComparablePlaybook<MortisRoundAbility>(ActiveAbilityType.MortisRound, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>
    /// The damage is that of a plain attack on the target alone; the push is valued separately in
    /// CalculateCustomUtility.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Entity(target), Ability.GetDamage(abilityState));

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        GetDisplaceUtility(casterPosition.MainTile, target);

    /// <summary>
    /// Takes the difference in the target's tile utility when it is pushed from the caster's tile.
    /// Floor rounds down to a whole number, so a gain of 0.7 counts as 0 and a difference of -0.2
    /// as -1.
    /// </summary>
    private Fix64 GetDisplaceUtility(IEntity? casterTile, IEntity target) =>
        Fix64.Floor(GetTargetUtilityDiffOnDisplace(casterTile, GetPushableTiles, target).TileUtilityDiff);
}

/// <summary>
/// Combines two conditions for use as flags, so both are handed to the base class together.
/// </summary>
public sealed class MultiThreatEliminatorPlaybook()
    : ComparablePlaybook<MultiThreatEliminatorAbility>(ActiveAbilityType.MultiThreatEliminator, UseWhen.Positive | UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDefaultDamage(abilityState), MultiThreatEliminatorAbility.NUM_HITS);
}

/// <summary>Also strikes two of those behind the target.</summary>
public sealed class PlasmaCannonPlaybook() : ComparablePlaybook<PlasmaCannonAbility>(ActiveAbilityType.PlasmaCannon, UseWhen.Worthwhile)
{
    /// <summary>
    /// One call covers the main target and the secondary ones, which share damage, hits and
    /// profile. The ability itself sets the maximum number of secondary targets.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMainAndSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageFormula(abilityState), Ability.GetAttackHits(), Ability.GetDamageProfile());
}

/// <summary>Also strikes two of those beside the target.</summary>
public sealed class BlightGrenadesPlaybook() : ComparablePlaybook<BlightGrenadesAbility>(ActiveAbilityType.BlightGrenades, UseWhen.Worthwhile)
{
    /// <summary>
    /// Works like PlasmaCannonPlaybook with this ability's own selector and maximum, and secondary
    /// targets are predicted with the same damage as the main one.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMainAndSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageFormula(abilityState), Ability.GetAttackHits(), Ability.GetDamageProfile());
}

/// <summary>Also strikes two of those behind the target, with less.</summary>
public sealed class SuperchargePlaybook() : ComparablePlaybook<SuperchargeAbility>(ActiveAbilityType.Supercharge, UseWhen.Worthwhile)
{
    /// <summary>
    /// Predicts the two groups separately because damage and hits differ between them. The
    /// secondary part leaves out the main target's strike, which would otherwise be counted twice.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamageToMainTarget(abilityState), Ability.GetHitsToMainTarget(), Ability.GetDamageProfile()),
        .. GenerateSecondaryAttackPredictions(
            caster, casterPosition, target, Ability.GetValidSecondaryTargetsSelector(), Ability.GetMaxSecondaryTargets(),
            Ability.GetDamageToSecondaryTargets(abilityState), Ability.GetHitsToSecondaryTargets(), Ability.GetDamageProfile()),
    ];
}

/// <summary>Only into a crowd. Each neighbour makes the target worth more.</summary>
public sealed class PlasmaGrenadePlaybook() : ComparablePlaybook<PlasmaGrenadeAbility>(ActiveAbilityType.PlasmaGrenade)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
        // The neighbours serve only as a count: each adds another splash against the target
        // itself. Three neighbours give the main hits and three splashes, all as events on the
        // target.
        foreach (var _ in Ability.GetOtherTargets().SelectUniqueUnits(new AbilityEntities(owner: caster, target: target)))
            events.AddRange(Splash(caster, casterPosition, target, abilityState));
        return events;
    }

    /// <summary>
    /// Multiplies the utility of one splash by the number of enemies adjacent to the target: 3
    /// neighbours and a splash worth 4 give 12. This comes in addition to the splashes in the
    /// damage prediction.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int neighbours = Query.GetAdjacentEnemies(target, caster.GetCurrentOwnerEntityId()).Count;
        // A target that stands alone is skipped outright, however good the main hit would be.
        if (neighbours == 0) return BaseUtility.SKIP;
        var splash = Fix64.Zero;
        foreach (var damage in Splash(caster, casterPosition, target, abilityState)) splash += CalculateUtilityFromDamageEvent(damage, caster, casterPosition);
        // A splash worth nothing also skips the target, so zero is never returned as a normal
        // utility.
        return splash == Fix64.Zero ? BaseUtility.SKIP : neighbours * splash;
    }

    /// <summary>
    /// One splash on the target, with the main hit's damage but the second number of hits. The
    /// prediction and the custom utility both use it, so they agree on its size.
    /// </summary>
    private List<ProbableDamageEvent> Splash(IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, GetDamage(abilityState), Ability.GetHits2(), Ability.GetDamageProfile());

    private IAmountFormula GetDamage(AbilityState abilityState) => DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState));
}

/// <summary>Up to five strikes, each less likely than the one before.</summary>
public sealed class PsychicMaelstromPlaybook()
    : ComparablePlaybook<PsychicMaelstromAbility>(ActiveAbilityType.PsychicMaelstrom, UseWhen.NormalAttackWouldNotKill)
{
    private const int MaxStrikes = 5;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = new List<ProbableDamageEvent>();
        var probability = Fix64.One;
        for (int strike = 1; strike <= MaxStrikes; strike++)
        {
            // Chances multiply, because a strike happens only if those before it did. The first is
            // certain; with chances of 80 and 50 percent for the next two, they weigh 0.8 and 0.4.
            if (strike > 1) probability *= Ability.GetRollChanceForHitNumber(strike).Pct();
            // Each strike enters the list with its weight, so later ones add less utility although
            // their damage is the same.
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetNumHits(), Ability.GetDamageProfile(), probability));
        }
        return events;
    }
}

/// <summary>Hurts the caster as well, which explodes if it dies of it.</summary>
public sealed class RammingSpeedPlaybook() : ComparablePlaybook<RammingSpeedAbility>(ActiveAbilityType.RammingSpeed)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var damage = DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState));
        var events = GenerateMultiHitAttackPredictions(caster, casterPosition, target, damage, Ability.GetHits(), Ability.GetDamageProfile());
        // The caster is its own target here, with the same damage as the rammed unit but the
        // second number of hits.
        var recoil = GenerateMultiHitAttackPredictions(
            caster, casterPosition, caster, DSL.Caster, damage, Ability.GetHits2(), Ability.GetDamageProfile());
        events.AddRange(recoil);
        // The explosion is predicted only if one of the recoil events is a certain kill; one that
        // merely might kill is ignored.
        if (!recoil.Exists(hit => hit.DamagePrediction.WillBeKill)) return events;

        // The explosion belongs to another ability, whose formula refers to its owner. It is
        // averaged with the caster in that role and then passed on as a fixed amount.
        var explosion = DSL.Direct(ExplodesAbility.GetDamage(DSL).CalculateAverage(new AbilityEntities(owner: caster)));
        // Those struck are next to the tile that the caster rams its way to, not next to where it
        // started.
        var struck = DSL.AdjacentUnits(Ability.GetTileToMoveTo(), unique: true);
        // Friends and enemies are predicted in separate passes, so harm to the caster's own side
        // is in the list as well.
        foreach (var side in new[] { DSL.Friends(DSL.Caster, struck), DSL.Enemies(DSL.Caster, struck) })
            events.AddRange(GenerateAttackPredictions(caster, casterPosition, target, side, explosion, damageProfile: DamageProfileType.DirectDamage));
        return events;
    }
}

/// <summary>From the third turn on. Cuts down Thessiks above all.</summary>
public sealed class ReapingScythePlaybook() : ComparablePlaybook<ReapingScytheAbility>(ActiveAbilityType.ReapingScythe, UseWhen.Positive)
{
    /// <summary>
    /// The base check comes first and must pass too. StartedTurns of 3 is the first value that is
    /// allowed. The caster must have a base unit component.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && caster.GetBaseUnitComponent()!.StartedTurns > 2;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamageTargetsSelector(), Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(),
            Ability.GetDamageProfile(), Fix64.One, GetDamageWeight);

    /// <summary>
    /// Used as the weight of a struck unit's damage, so a Thessik counts as much as three other
    /// units that take the same.
    /// </summary>
    private static Fix64 GetDamageWeight(IEntity unit) => unit.HasTrait(UnitTrait.Thessik) ? 3 : 1;
}

public sealed class QuiravelMissilePlaybook() : ComparablePlaybook<QuiravelMissileAbility>(ActiveAbilityType.QuiravelMissile, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var amount = Ability.GetDamage(abilityState);
        // Neighbours are selected for the evaluated position and target, then predicted with the
        // same amount as the target but with the hits meant for adjacent units.
        var adjacent = GetEntitiesFromSelector(Ability.GetAdjacentDamageTargetsUnits(), caster, casterPosition, target);
        return
        [
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, target, amount, Ability.GetHitsMain()),
            .. GenerateMultiHitAttackPredictionsOnEach(caster, casterPosition, adjacent, amount, Ability.GetHitsAdjacent()),
        ];
    }
}

public sealed class ScytheOfDustPlaybook() : ComparablePlaybook<ScytheOfDustAbility>(ActiveAbilityType.ScytheOfDust, UseWhen.Worthwhile)
{
    /// <summary>
    /// Who is struck comes from the ability's selector, so the target is the reference point for a
    /// group and the value grows with those it finds.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetTargetsSelector(), Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(),
            Ability.GetDamageProfile());
}

/// <summary>Strikes the target, and the enemies that stand next to both.</summary>
public sealed class ReapingTalonsPlaybook() : ComparablePlaybook<ReapingTalonsAbility>(ActiveAbilityType.ReapingTalons, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Names the evaluated tile as the caster's, since who stands next to both caster and
        // target changes with the position.
        var context = new AbilityEntities(caster: caster, owner: caster, target: target, casterTile: casterPosition.MainTile);
        var events = Strike(target, Ability.GetHitsMain().CalculateAverage(context));
        // The number of hits is averaged anew for each neighbour, with that unit as the
        // ActiveTarget. The with expression leaves the shared context as it is, so one neighbour
        // does not affect the next.
        foreach (var unit in Ability.GetAdjacentTargets().SelectUniqueUnits(context))
            events.AddRange(Strike(unit, Ability.GetHitsAdjacent().CalculateAverage(context with { ActiveTarget = unit })));
        return events;

        // Target and neighbours take the same average damage and differ only in the hits passed
        // in.
        List<ProbableDamageEvent> Strike(IEntity unit, int hits) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, unit, Ability.GetAverageDamage(abilityState), hits, Ability.GetDamageProfile());
    }
}

public sealed class SeekerMissileFrequencyLockPlaybook()
    : ComparablePlaybook<SeekerMissileFrequencyLockAbility>(ActiveAbilityType.SeekerMissileFrequencyLock, UseWhen.Worthwhile)
{
    /// <summary>
    /// Asks for the damage with isPrediction: true, as the ability is only being weighed here and
    /// not carried out.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
}

/// <summary>With the caster's own melee weapon.</summary>
public sealed class SkyStrikePlaybook() : ComparablePlaybook<SkyStrikeAbility>(ActiveAbilityType.SkyStrike, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Both the number of hits and the damage profile are resolved against this context, so
        // they must be read after it is built with the evaluated tile.
        var context = new AbilityEntities(caster: caster, target: target, casterTile: casterPosition.MainTile);
        return GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetNumHits().CalculateAverage(context),
            Ability.GetDamageProfile().Select(context));
    }
}

/// <summary>Strikes the unit nearest to where the caster goes, so the place counts as much as the damage.</summary>
public sealed class SorcerousFacadePlaybook() : ComparablePlaybook<SorcerousFacadeAbility>(ActiveAbilityType.SorcerousFacade, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>What the best tile is worth that the caster can reach; the same for all positions of one search.</summary>
    private Fix64? _bestTileUtility;

    /// <summary>
    /// Must run before a search for another caster or on a changed board, because the cached value
    /// does not say whom it was computed for.
    /// </summary>
    public override void ResetCaches() => _bestTileUtility = null;

    /// <summary>
    /// Allows the move if there is somebody to strike, or if the target tile is at least as good as
    /// the best one the caster could walk to. The base check must pass as well in both cases.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        (GetStrikeTarget(caster, casterPosition) != null || GetUtilityOf(caster, target) >= GetBestTileUtility(caster))
        && base.ShouldExecute(caster, casterPosition, target, attackHealUtility);

    /// <summary>
    /// The gain in movement utility from the present candidate position to the target tile: 7 there
    /// and 5 here add 2. A worse tile gives a negative value, which the damage has to make up for.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        GetUtilityOf(caster, target) - GetMovementUtility(caster, casterPosition);

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // With nobody to strike there is no damage, and the ability is judged by its place alone.
        if (GetStrikeTarget(caster, casterPosition) is not { } struck) return [];
        var config = Ability.Config;
        int damage = new MinMaxDamage(
            config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState), config.GetVariableForLevel(AbilityVariableType.maxDmg, abilityState)).Avg;
        // The caster's normal attack comes first and the ability's hits are added to it, both on
        // the same unit. The hits use the average of minDmg and maxDmg.
        return
        [
            new(struck, Query.GetNormalAttackPrediction(caster, struck, casterPosition)),
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, struck, DSL.Direct(damage), Ability.GetHits()),
        ];
    }

    /// <summary>
    /// Finds the unit from the caster's position and not from the chosen target. Null means that
    /// there is none.
    /// </summary>
    private IEntity? GetStrikeTarget(IEntity caster, UnitPosition position) =>
        Ability.GetTarget().SelectUnit(new AbilityEntities(caster: caster, casterTile: position.MainTile, casterTiles: position.Tiles));

    /// <summary>
    /// Treats the target's main tile as the caster's new position, so that it can be compared with
    /// other positions on the same scale.
    /// </summary>
    private Fix64 GetUtilityOf(IEntity caster, IEntity target) => GetMovementUtility(caster, new UnitPosition(target.GetMainTile(State)));

    private Fix64 GetBestTileUtility(IEntity caster)
    {
        if (_bestTileUtility is { } known) return known;
        // Starts from the lowest value and not from zero, so the best tile is found even if all
        // utilities are negative. The current tile takes part, since staying is an alternative
        // too.
        var best = Fix64.MinValue;
        foreach (var tile in Query.GetCurrentAndMovableTilesOf(caster)) best = Fix64.Max(best, GetMovementUtility(caster, new UnitPosition(tile)));
        _bestTileUtility = best;
        return best;
    }
}

/// <summary>Heals with the damage it deals, and pins the target down.</summary>
public sealed class SpiritLeechPlaybook() : ComparablePlaybook<SpiritLeechAbility>(ActiveAbilityType.SpiritLeech, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttackDamage(abilityState, isPrediction: true), Ability.GetAttackHits(),
            Ability.GetAttackDamageProfile());

    /// <summary>
    /// The amount to heal is derived from the attack on this target, so it changes with the target
    /// chosen, while the recipients come from the ability's own selector.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, caster, Ability.GetHealTargets(), Ability.GetHealAmountForPrediction(DSL.Entity(target), abilityState));

    /// <summary>
    /// Predicts the effect only for a target that does not have it yet. An inactive one counts as
    /// present too, so pinning the same unit again earns nothing.
    /// </summary>
    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        target.HasEffect(State, EffectType.Pinned, onlyActive: false) ? [] : [new(target, EffectType.Pinned)];
}

public sealed class StaffOfStarsPlaybook() : ComparablePlaybook<StaffOfStarsAbility>(ActiveAbilityType.StaffOfStars, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The target and the secondary targets go through the same local function, with equal
        // damage, hits and profile. Only the selector changes.
        return [.. Strike(DSL.Target), .. Strike(Ability.GetSecondaryTargetsSelector())];

        List<ProbableDamageEvent> Strike(ITargetsSelector targets) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, targets, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
    }
}

/// <summary>Each enemy beside the target makes it worth more, each friend less.</summary>
public sealed class KlunkbombPlaybook() : ComparablePlaybook<KlunkbombAbility>(ActiveAbilityType.Klunkbomb)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = Strike(caster, casterPosition, target, abilityState, Ability.GetHits());
        // Each neighbour who is not a friend adds one more strike with the second number of hits,
        // recorded against the target itself. Two such neighbours give the main hits and two extra
        // strikes; friends are dealt with in CalculateCustomUtility.
        foreach (var unit in GetNeighbours(target))
            if (!unit.IsFriend(caster, State)) events.AddRange(Strike(caster, casterPosition, target, abilityState, Ability.GetHits2()));
        return events;
    }

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        int friends = GetNeighbours(target).Count(unit => unit.IsFriend(caster, State));
        // Without friends beside the target there is nothing to subtract, and the prediction of
        // the splash is saved.
        if (friends == 0) return Fix64.Zero;
        var splash = Fix64.Zero;
        foreach (var damage in Strike(caster, casterPosition, target, abilityState, Ability.GetHits2()))
            splash += CalculateUtilityFromDamageEvent(damage, caster, casterPosition);
        // Takes away the worth of one splash for each friend: 2 friends and a splash worth 5 give
        // -10. This mirrors the extra strikes that other neighbours add to the prediction.
        return -friends * splash;
    }

    /// <summary>
    /// The single source of neighbours for both the bonus and the deduction, so that nobody is
    /// missed or counted on both sides.
    /// </summary>
    private List<IEntity> GetNeighbours(IEntity target) => Ability.GetOtherTargets().SelectUniqueUnits(new AbilityEntities(target: target));

    /// <summary>
    /// Leaves the number of hits to the caller, which separates the main hit from the splash while
    /// the damage stays the same.
    /// </summary>
    private List<ProbableDamageEvent> Strike(IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, int hits) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, DSL.Direct(Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState)), hits,
            Ability.GetDamageProfile());
}

/// <summary>A second attack for who stays in place and does not kill with the first.</summary>
public sealed class StormOfFlensingBladesPlaybook() : ComparablePlaybook<StormOfFlensingBladesAbility>(ActiveAbilityType.StormOfFlensingBlades)
{
    /// <summary>
    /// Compares the main tile of the evaluated position with the current one, so positions that
    /// need a move are refused. The base check is not called.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        Equals(casterPosition.MainTile, caster.GetMainTile(State));

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var attack = new ProbableDamageEvent(target, Query.GetNormalAttackPrediction(caster, target, casterPosition));
        // The event is listed twice because the same normal attack is made two times. If the first
        // is a certain kill, the list is empty, as nothing is left for the second and the ability
        // brings no advantage.
        return attack.DamagePrediction.WillBeKill ? [] : [attack, attack];
    }
}

public sealed class GarrotvineCannonPlaybook() : ComparablePlaybook<GarrotvineCannonAbility>(ActiveAbilityType.GarrotvineCannon, UseWhen.Positive)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Neighbours are selected around the target. They have their own damage and number of
        // hits, while the profile is shared with the main target.
        var adjacent = Ability.GetAdjacentDamageTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target));
        return
        [
            .. GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetDamageAmountMain(abilityState), Ability.GetHitsMain(), Ability.GetDamageProfile()),
            .. GenerateMultiHitAttackPredictionsOnEach(
                caster, casterPosition, adjacent, Ability.GetDamageAmountAdjacent(abilityState), Ability.GetHitsAdjacent(), Ability.GetDamageProfile()),
        ];
    }
}

/// <summary>Strikes the target after a charge, and all enemies around otherwise; then there must be two.</summary>
public sealed class TacticalPrecisionPlaybook() : ComparablePlaybook<TacticalPrecisionAbility>(ActiveAbilityType.TacticalPrecision)
{
    /// <summary>
    /// A charge is enough by itself. Without one, the selector must find at least two units from
    /// the evaluated tile, so a single enemy is left to other attacks. The attack utility is not
    /// consulted.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        Query.WillBeCharging(caster, casterPosition.MainTile, target) || Ability.GetNonChargingAttackTargets().SelectUniqueUnits(
            new AbilityEntities(caster: caster, actor: caster, owner: caster, target: target, casterTile: casterPosition.MainTile)).Count >= 2;

    /// <summary>
    /// Repeats the charge test of ShouldExecute with the same arguments, so both judge the same
    /// form of the attack. The charging form predicts the target alone, the other all whom its
    /// selector finds.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        Query.WillBeCharging(caster, casterPosition.MainTile, target)
            ? GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetChargingAttackDamage(abilityState), Ability.GetChargingAttackHits(),
                Ability.GetChargingAttackDamageProfile())
            : GenerateMultiHitAttackPredictions(
                caster, casterPosition, target, Ability.GetNonChargingAttackTargets(), Ability.GetNonChargingAttackDamage(abilityState),
                Ability.GetNonChargingAttackHits(), Ability.GetNonChargingAttackDamageProfile());
}

public sealed class EntropyCannonsPlaybook() : ComparablePlaybook<EntropyCannonsAbility>(ActiveAbilityType.EntropyCannons)
{
    /// <summary>
    /// Allows a caster without a tile, since the prediction only passes the position on.
    /// </summary>
    public override bool CanHandleNullCasterTile => true;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}

/// <summary>Likes to have friends unhurt.</summary>
public sealed class LightOfCaldrethPlaybook() : ComparablePlaybook<LightOfCaldrethAbility>(ActiveAbilityType.LightOfCaldreth)
{
    /// <summary>
    /// Multiplies the number of living units at exactly 100 percent health by a configured value.
    /// They are those of the caster's original player, not of a current owner that may differ.
    /// Without such a player the utility is zero. It is the same for all targets, so it does not
    /// favour one over another.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        caster.GetOriginalPlayer(State) is { } player
            ? Query.GetAllAliveUnits(player.Id).Count(unit => unit.GetStat(StatType.Health, StatPart.CurrentPct) == 100)
                * GetUtilityValue("LightOfCaldreth_FullHealthFriendlyUnits")
            : Fix64.Zero;

    /// <summary>
    /// Covers the damage to the target alone; the healthy friends enter only through the custom
    /// utility.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetDamage(abilityState, isPrediction: true), Ability.GetHits(), Ability.GetDamageProfile());
}

/// <summary>Strikes all enemies around, and more often the more they are.</summary>
public sealed class MurderousSwingPlaybook() : ComparablePlaybook<MurderousSwingAbility>(ActiveAbilityType.MurderousSwing)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Taken around the evaluated position and copied into a list, which then serves three
        // times: for the count, for the loop and as the targets.
        List<IEntity> enemies = [.. Query.GetAdjacentEnemies(casterPosition, caster.GetCurrentOwnerEntityId())];
        // The damage depends on how many enemies there are, so the count is fixed before any event
        // is made.
        var damage = Ability.GetCorrectDamage(abilityState, DSL.Direct(enemies.Count), isPrediction: true);
        var events = new List<ProbableDamageEvent>();
        // Each pass takes the whole list as its targets, and there is one pass for each enemy. Two
        // enemies thus give two passes over both, and with no enemies the result is empty.
        foreach (var enemy in enemies)
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, enemy, DSL.Entities(enemies), damage, Ability.GetHits(), Ability.GetDamageProfile()));
        return events;
    }
}

/// <summary>Likes enemies close together.</summary>
public sealed class FestrangMortarPlaybook() : ComparablePlaybook<FestrangMortarAbility>(ActiveAbilityType.FestrangMortar)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// The number of enemies that the selector finds beside the target, times a configured value:
    /// three enemies at a value of 2 add 6. A lone target gets nothing extra.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        Ability.GetAdjacentEnemies().Count(new AbilityEntities(caster: caster, actor: caster, target: target))
            * GetUtilityValue("FestrangMortar_AdjacentEnemy");

    /// <summary>
    /// Only the main target's damage is predicted; enemies near it count through the custom utility
    /// instead.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetMainDamageTarget(), Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}
