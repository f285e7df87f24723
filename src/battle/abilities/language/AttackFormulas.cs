namespace KalnBattle;

// Amounts about weapons, and about the predicted result of attacks.

/// <summary>The number of hits of the units' melee or ranged weapons, including the units' extra hits.</summary>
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

/// <summary>The number of hits of the units' melee or ranged weapons, without the units' extra hits.</summary>
public sealed class WeaponHitsFormula(IBattleQuery battleQuery, ITargetsSelector unit, bool isRanged) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        int sum = 0;
        foreach (var attacker in unit.SelectUniqueUnits(entities, UnitSelectionType.Any)) sum += battleQuery.FindWeapon(attacker, isRanged)?.Value?.Hits ?? 0;
        return sum;
    }
}

/// <summary>The highest number of hits among the units' weapons.</summary>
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

/// <summary>The number of hits after the bonuses of attacker and target.</summary>
public sealed class AttackHitsWithModifiersFormula(IBattleQuery battleQuery, ITargetsSelector attacker, ITargetsSelector target, IAmountFormula baseHits)
    : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        IEntity? from = attacker.SelectUnit(entities, UnitSelectionType.Any), to = target.SelectUnit(entities, UnitSelectionType.Any);
        return from != null && to != null ? battleQuery.GetAttackHits(from, to, entities.GetAbilityExecutionContext(), baseHits.Calculate(entities)) : 0;
    }
}

/// <summary>The range of the unit's regular attack from the given tiles, or from its own position.</summary>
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

/// <summary>The percentage of the event's damage that armour can't block.</summary>
public sealed class AttackPiercingRatioFormula(IBattleQuery battleQuery) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default) =>
        entities.DamageProfile is { } profile ? battleQuery.GetDamageProfile(profile)?.Value?.PiercingDamageRatio ?? 0 : 0;
}

/// <summary>The health that an attack would take from the defender; negative when the two are friends.</summary>
/// <param name="ability">The ability for the attack; null for the attacker's regular attack.</param>
/// <param name="prioritizeKills">Whether the result is tripled for a sure kill and doubled for a possible one.</param>
public sealed class DamagePredictionFormula(
    IMatchState state, IBattleQuery query, ITargetsSelector attacker, ITargetsSelector defender, IAbilityTypeSelector ability, IAmountFormula damage,
    IAmountFormula hits, DamageProfileType damageProfileType, bool prioritizeKills) : ASimpleAmountFormula
{
    public override int Calculate(in AbilityEntities entities = default, in OperationResult result = default)
    {
        var attacking = attacker.SelectUnit(entities);
        var defending = defender.SelectUnit(entities);
        // The damage is calculated even without attacker or defender, because it may draw random numbers.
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
