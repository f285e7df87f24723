#nullable disable annotations // tiles may be empty
using KalnCore;

namespace KalnBattle.AI;

// Attacks of the current roster that are scored by the damage they would deal.

/// <summary>Part of the shells land at random around the target tile.</summary>
public sealed class BasiliskBarragePlaybook()
    : ComparablePlaybook<BasiliskBarrageAbility>(ActiveAbilityType.BasiliskBarrage, UseWhen.NormalAttackWouldNotKill)
{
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
            if (shells <= 0) return [];
            var tiles = selector.Select(context with { TargetTiles = target.GetTiles(State) });
            return GenerateMultiHitAttackPredictionsOnEach(
                caster, casterPosition, tiles, Ability.GetDamagePerShell(abilityState), Ability.GetHitsPerShell(), Ability.GetDamageProfile(),
                (Fix64)shells / Math.Max(tiles.Count, 1));
        }
    }
}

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
        var context = new AbilityEntities(caster: caster, owner: caster, target: target, casterTile: casterPosition.MainTile);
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
    const int UtilityPerEnemy = 10;

    public override bool CanHandleNullCasterTile => true;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var events = new List<ProbableDamageEvent>();
        foreach (var unit in GetEntitiesFromSelector(Ability.GetAllDamageableTargets(), caster, casterPosition, target))
            events.AddRange(GenerateMultiHitAttackPredictions(
                caster, casterPosition, unit, Ability.GetDamage(DSL.Entity(unit), abilityState, isPrediction: true), Ability.GetHits()));
        return events;
    }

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
        if (events.Count == 0 || events.Sum(strike => strike.DamagePrediction.HealthDamageWithBlock.Min) < events[0].DamagePrediction.CurrentHealth) return events;
        var context = new AbilityEntities(caster: caster, targetTiles: [target.GetMainTile(State)]);
        if (DSL.First(Ability.GetPotentialOtherTarget(), 1).SelectUnit(context) is { } other) events.AddRange(Strike(other));
        return events;

        List<ProbableDamageEvent> Strike(IEntity unit) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, unit, Ability.GetDamage(abilityState), Ability.GetHits().CalculateAverage(new AbilityEntities(caster: caster)),
            DamageProfileType.Psychic);
    }
}

public sealed class ExplosivePresentsPlaybook() : ComparablePlaybook<ExplosivePresentsAbility>(ActiveAbilityType.ExplosivePresents)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, Ability.GetTargets(), Ability.GetDamage(abilityState));
}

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
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateMultiHitAttackPredictions(
        caster, casterPosition, target, Ability.GetHitDamage(abilityState), Ability.GetNumHits().CalculateAverage(new AbilityEntities(caster: caster)),
        Ability.GetDamageProfile());

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity casterTile, IEntity target, AbilityState abilityState) =>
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
        if (secondary.Count == 0) return events;
        // More grenades than tiles: each tile is struck more than once.
        var probability = (Fix64)Ability.GetNumSecondaryTargets() / secondary.Count;
        events.AddRange(GenerateMultiHitAttackPredictionsOnEach(
            caster, casterPosition, secondary, amount, Ability.GetHitsAdjacent(), Ability.GetDamageProfile(), probability));
        return events;
    }
}

/// <summary>Two blows, after which the caster has a given health.</summary>
public sealed class UlcrathPlaybook() : ComparablePlaybook<UlcrathAbility>(ActiveAbilityType.Ulcrath, UseWhen.NormalAttackWouldNotKill)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttack1Damage(abilityState), Ability.GetAttack1Hits(), Ability.GetAttack1DamageProfile()),
        .. GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, Ability.GetAttack2Damage(abilityState), Ability.GetAttack2Hits(), Ability.GetAttack2DamageProfile()),
    ];

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(
            caster, casterTile, caster, DSL.Caster, DSL.Difference(Ability.GetResultHP(abilityState), DSL.StatAmount(DSL.Owner, StatType.Health)));
}

/// <summary>Softens enemies up. With only one in reach it leaves the kill to others.</summary>
public sealed class WelmarisCherubPlaybook() : ComparablePlaybook<WelmarisCherubAbility>(ActiveAbilityType.WelmarisCherub)
{
    protected override bool ShouldExecute(IEntity caster, IEntity casterTile, IEntity target, Fix64 attackHealUtility)
    {
        var position = new UnitPosition(casterTile);
        return Query.GetValidTargets(caster, position, ActiveAbilityType.Brem_NormalAttack).AllTargets.Count >= 2
            || !MakeDamagePredictions(caster, position, target, GetAbilityState(caster)).Exists(strike => strike.DamagePrediction.MightBeKill);
    }

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.One;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, Ability.GetDamage(abilityState), Ability.GetHits(), Ability.GetDamageProfile());
}
