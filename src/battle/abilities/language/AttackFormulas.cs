namespace KalnBattle;

// Numbers about weapons, and about what an attack would do.

/// <summary>The hits of the units' melee or ranged weapons, with the extra hits that the units always have.</summary>
public sealed class AttackHitsFormula(IBattleQuery battleQuery, ITargetsSelector unit, bool isRanged) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var attacker in unit.SelectUniqueUnits(entities, UnitSelectionType.Any))
            if (battleQuery.FindWeapon(attacker, isRanged)?.Value is { } weapon)
                sum += battleQuery.GetDefaultAttackHits(attacker, weapon.Hits, weapon.IsMelee);
        return sum;
    }
}

/// <summary>The hits of the units' melee or ranged weapons by themselves.</summary>
public sealed class WeaponHitsFormula(IBattleQuery battleQuery, ITargetsSelector unit, bool isRanged) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var attacker in unit.SelectUniqueUnits(entities, UnitSelectionType.Any)) sum += battleQuery.FindWeapon(attacker, isRanged)?.Value?.Hits ?? 0;
        return sum;
    }
}

/// <summary>The hits of the weapon that has most.</summary>
public sealed class HighestHitsFormula(ITargetsSelector targetsSelector) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int most = 0;
        foreach (var unit in targetsSelector.SelectUniqueUnits(entities))
            foreach (var weapon in unit.GetComponent<WeaponsComponent>().Weapons)
                most = Math.Max(most, weapon.Hits);
        return most;
    }
}

/// <summary>What bonuses between the two make of a number of hits.</summary>
public sealed class AttackHitsWithModifiersFormula(IBattleQuery battleQuery, ITargetsSelector attacker, ITargetsSelector target, IAmountFormula baseHits)
    : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        IEntity? from = attacker.SelectUnit(entities, UnitSelectionType.Any), to = target.SelectUnit(entities, UnitSelectionType.Any);
        return from != null && to != null ? battleQuery.GetAttackHits(from, to, entities.GetAbilityExecutionContext(), baseHits.Calculate(entities)) : 0;
    }
}

/// <summary>How far the unit's regular attack reaches from the tiles, or from where it stands.</summary>
public sealed class NormalAttackRangeFormula(
    IMatchState state, IBattleQuery battleQuery, ITargetingQuery targetingQuery, ITargetsSelector unitSelector, ITargetsSelector unitTileSelector)
    : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        if (unitSelector.SelectFirst(entities) is not { } unit) return 0;
        var tiles = unitTileSelector.SelectTiles(entities);
        if (tiles.Count == 0) tiles = unit.GetTiles(state);
        return targetingQuery.GetRangeValue(unit, tiles, battleQuery.GetAbilityTargetingOptions(unit.GetNormalAttackType()));
    }
}

/// <summary>The range of the weapon with which the caster would attack the target; 1 for melee.</summary>
public sealed class AttackWeaponRangeFormula(IMatchState state, IBattleQuery battleQuery) : ASimpleAmountFormula
{
    private readonly ITargetsSelector _casterTiles = new CasterTileSelector(state);

    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        battleQuery.GetAttackWeaponForDefaultNormalAttack(entities.Caster, _casterTiles.Select(entities), entities.Target)?.Value is not { } weapon ? 0
        : weapon.IsMelee ? 1
        : weapon.Range.GetValueOrDefault();
}

/// <summary>The percentage of the event's damage that armour cannot block.</summary>
public sealed class AttackPiercingRatioFormula(IBattleQuery battleQuery) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        entities.DamageProfile is { } profile ? battleQuery.GetDamageProfile(profile)?.Value?.PiercingDamageRatio ?? 0 : 0;
}

/// <summary>What an attack would take from the defender's health. Negative among friends.</summary>
/// <param name="ability">The attacker's regular attack when it is left out.</param>
/// <param name="prioritizeKills">Counts a sure kill three times, a possible one twice.</param>
public sealed class DamagePredictionFormula(
    IMatchState state, IBattleQuery query, ITargetsSelector attacker, ITargetsSelector defender, IAbilityTypeSelector ability, IAmountFormula damage,
    IAmountFormula hits, DamageProfileType damageProfileType, bool prioritizeKills) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        var attacking = attacker.SelectUnit(entities);
        var defending = defender.SelectUnit(entities);
        // Worked out even when nobody is there: it may draw.
        int amount = damage.Calculate(entities);
        if (attacking == null || defending.GetUnit(state) is not { } target) return 0;

        int count = hits.Calculate(entities);
        var type = ability != null ? ability.Select(entities) : attacking.GetNormalAttackType();
        var prediction = query.GetMultiHitAttackPrediction(attacking, target, entities.CasterPosition, type, amount, damageProfileType, count);
        int loss = (prioritizeKills ? prediction.HealthDamage : prediction.AccurateHealthDamage).Avg;
        if (query.AreFriends(attacking, target, UnitTeamSelectionType.ByCurrentTeam)) return -loss;
        if (!prioritizeKills) return loss;
        return prediction.WillBeKill ? loss * 3 : prediction.MightBeKill ? loss * 2 : loss;
    }
}
