using KalnCore;

namespace KalnBattle;

// Selectors that sort. Entities with equal keys keep their order. Each key is calculated once, in the order of the entities, because it may draw random numbers. Entities without a tile count as farthest from everything.

internal static class StableOrder
{
    /// <summary>A new list, sorted by ascending keys.</summary>
    public static List<IEntity> By<TKey>(List<IEntity> entities, TKey[] keys) where TKey : IComparable<TKey>
    {
        var order = new int[entities.Count];
        for (int i = 0; i < order.Length; i++) order[i] = i;
        Array.Sort(order, (a, b) => keys[a].CompareTo(keys[b]) is not 0 and var difference ? difference : a.CompareTo(b));
        var ordered = new List<IEntity>(order.Length);
        foreach (int index in order) ordered.Add(entities[index]);
        return ordered;
    }

    /// <summary>Reverses the order of keys. Unlike negation it works for every number.</summary>
    public static int Descending(int key) => ~key;
}

public sealed class SortByDistanceSelector(ITargetsSelector selector, ITargetsSelector sourceSelector, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = selector.Select(entities);
        if (sourceSelector.SelectTile(entities)?.GetComponent<PositionComponent>() is not { } origin) return [];
        var keys = new int[selected.Count];
        for (int i = 0; i < keys.Length; i++)
            keys[i] = selected[i].GetMainTile(State) is { } tile ? origin.Distance(tile.GetComponent<PositionComponent>()) : int.MaxValue;
        return StableOrder.By(selected, keys);
    }
}

/// <summary>Sorts by the distance to the nearest source. Without a source the order stays.</summary>
public sealed class SortByMinDistanceSelector(ITargetsSelector selector, ITargetsSelector sourceSelector, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = selector.Select(entities);
        var sources = sourceSelector.SelectTiles(entities);
        var keys = new int[selected.Count];
        for (int i = 0; i < keys.Length; i++)
        {
            keys[i] = int.MaxValue;
            if (selected[i].GetMainTile(State)?.GetComponent<PositionComponent>() is not { } position) continue;
            foreach (var source in sources) keys[i] = Math.Min(keys[i], position.Distance(source.GetComponent<PositionComponent>()));
        }
        return StableOrder.By(selected, keys);
    }
}

/// <param name="sameColumnIsRandom">Whether the order within a row is random.</param>
/// <param name="additionalSortingFormula">The amount by which the tiles within a row are sorted, before any random order. Each tile is the active target in it.</param>
public sealed class SortByRowSelector(
    ITargetsSelector tiles, IMatchState state, IPseudoRNG pseudoRng, bool sameColumnIsRandom, IAmountFormula? additionalSortingFormula, bool ascending)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = tiles.Select(entities);
        var keys = new (int Row, int Amount, int Draw)[selected.Count];
        for (int i = 0; i < keys.Length; i++)
        {
            int row = selected[i].GetMainTile(State)?.GetCoordinates().Row ?? 0;
            keys[i].Row = ascending ? row : StableOrder.Descending(row);
        }
        if (additionalSortingFormula != null)
            for (int i = 0; i < keys.Length; i++)
                keys[i].Amount = additionalSortingFormula.Calculate(new AbilityEntities(entities, selected[i]));
        if (sameColumnIsRandom)
            for (int i = 0; i < keys.Length; i++)
                keys[i].Draw = pseudoRng.Next(State.GetMatchBoard().Width);
        return StableOrder.By(selected, keys);
    }
}

/// <summary>Sorts by an amount, with each entity as the active target. The greatest amount comes first unless <paramref name="ascending"/> is set.</summary>
public sealed class SortByFormulaSelector(ITargetsSelector selector, IAmountFormula formula, IMatchState state, bool ascending = false)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = selector.Select(entities);
        var keys = new int[selected.Count];
        for (int i = 0; i < keys.Length; i++)
        {
            int amount = formula.Calculate(new AbilityEntities(entities, selected[i]));
            keys[i] = ascending ? amount : StableOrder.Descending(amount);
        }
        return StableOrder.By(selected, keys);
    }
}

public sealed class SortReverseSelector(ITargetsSelector targetsSelector, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var reversed = new List<IEntity>(targetsSelector.Select(entities));
        reversed.Reverse();
        return reversed;
    }
}

/// <summary>An attack that can be ranked by its predicted outcome: a sure kill first, then a possible one, then by damage.</summary>
internal readonly record struct RankedAttack(
    IBattleQuery Query, AbilityOrEffect? Ability, DamageProfileType? DamageProfile, int MinDamage, int AverageDamage, int MaxDamage, int Hits)
{
    /// <summary>The minimum, average and maximum are always predicted in this order, whatever the results are.</summary>
    public int GetKey(IEntity attacker, IEntity target, UnitPosition position)
    {
        var least = Query.GetMultiHitAttackPrediction(attacker, target, position, Ability, MinDamage, DamageProfile, Hits);
        var average = Query.GetMultiHitAttackPrediction(attacker, target, position, Ability, AverageDamage, DamageProfile, Hits);
        var greatest = Query.GetMultiHitAttackPrediction(attacker, target, position, Ability, MaxDamage, DamageProfile, Hits);
        return greatest.WillBeKill ? int.MaxValue : least.MightBeKill ? int.MaxValue - 1 : average.TotalDamage.Avg;
    }
}

/// <summary>Sorts targets by the predicted damage of the attack, the highest first.</summary>
/// <param name="ability">The ability for the attack; null for the attacker's regular attack.</param>
public sealed class SortTargetsByDamagePredictionSelector(
    ITargetsSelector attacker, ITargetsSelector targets, IAbilityTypeSelector ability, IAmountFormula damage, IDamageProfileSelector damageProfileType,
    IAmountFormula hits, UnitSelectionType attackerSelectionType, IBattleQuery query, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var attacked = targets.SelectUniqueUnits(entities);
        if (attacker.SelectUnit(entities, attackerSelectionType) is not { } attacking) return [];
        var attack = new RankedAttack(
            query, ability != null ? ability.Select(entities) : attacking.GetNormalAttackType(), damageProfileType.Select(entities),
            damage.CalculateMin(entities), damage.CalculateAverage(entities), damage.CalculateMax(entities), hits.Calculate(entities));
        var position = attacking.GetUnitPosition(State);
        var keys = new int[attacked.Count];
        for (int i = 0; i < keys.Length; i++) keys[i] = StableOrder.Descending(attack.GetKey(attacking, attacked[i], position));
        return StableOrder.By(attacked, keys);
    }
}

/// <summary>Sorts attackers by their predicted damage to the target, the highest first. Each attacker is the active target in the amounts.</summary>
public sealed class SortAttackersByDamagePredictionSelector(
    ITargetsSelector attackers, ITargetsSelector target, IAbilityTypeSelector ability, IAmountFormula damage, IDamageProfileSelector damageProfileType,
    IAmountFormula hits, IBattleQuery query, IMatchState state) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var attacked = target.SelectUnit(entities);
        var attacking = attackers.SelectUniqueUnits(entities);
        if (attacked == null) return [];
        var type = ability.Select(entities);
        var profile = damageProfileType.Select(entities);
        var keys = new int[attacking.Count];
        for (int i = 0; i < keys.Length; i++)
        {
            var context = new AbilityEntities(entities, attacking[i]);
            int count = hits.Calculate(context);
            var attack = new RankedAttack(
                query, type, profile, damage.CalculateMin(context), damage.CalculateAverage(context), damage.CalculateMax(context), count);
            keys[i] = StableOrder.Descending(attack.GetKey(attacking[i], attacked, attacking[i].GetUnitPosition(State)));
        }
        return StableOrder.By(attacking, keys);
    }
}

/// <summary>Sorts tiles by the computer player's preference for moving the unit there.</summary>
/// <param name="utilityDefinition">The utility. Only its first bucket is used.</param>
/// <param name="parent">The unit that is about to spawn the moving unit, when the moving unit does not exist yet.</param>
public sealed class SortTilesByUtilitySelector(
    ITargetsSelector tiles, ITargetsSelector unit, UtilityDefinition utilityDefinition, ITargetsSelector? parent, IMatchState state,
    IUtilitiesDatabase utilitiesDatabase) : TargetsSelector(state)
{
    private readonly UtilityDecider _decider = new(utilitiesDatabase);

    public override bool ReturnsOnlyTiles => true;

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = tiles.SelectTiles(entities);
        var mover = unit.SelectUnit(entities, UnitSelectionType.Any);
        var placer = parent?.SelectActor(entities, UnitSelectionType.Any);
        var keys = new Fix64[selected.Count];
        for (int i = 0; i < keys.Length; i++)
            keys[i] = -_decider.CalculateUtility(
                new UtilityMovementCase(mover, selected[i], null, null, placer), utilityDefinition.Buckets[0],
                (movement, utility) => utility.EvaluateMovement(movement));
        return StableOrder.By(selected, keys);
    }
}

/// <summary>Sorts targets by the computer player's preference for attacking them.</summary>
/// <param name="ability">The ability for the attack; null for the caster's regular attack.</param>
/// <param name="utilityDefinition">The utility. Only its first bucket is used.</param>
public sealed class SortUnitsByDamageUtilitySelector(
    ITargetsSelector targets, ITargetsSelector caster, IAbilityTypeSelector ability, UtilityDefinition utilityDefinition, IAmountFormula damage,
    IMatchState state, IUtilitiesDatabase utilitiesDatabase, IBattleQuery battleQuery, UnitSelectionType unitSelectionType) : TargetsSelector(state)
{
    private readonly UtilityDecider _decider = new(utilitiesDatabase);

    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var attacked = targets.SelectUniqueUnits(entities);
        if (caster.SelectUnit(entities, unitSelectionType) is not { } attacker || attacker.GetMainTile(State) is not { } tile) return [];
        int amount = damage.Calculate(entities);
        var type = ability != null ? ability.Select(entities) : attacker.GetNormalAttackType();
        var keys = new Fix64[attacked.Count];
        for (int i = 0; i < keys.Length; i++)
        {
            var prediction = battleQuery.GetAttackPrediction(attacker, attacked[i], tile, type, amount, bypassArmor: false);
            keys[i] = -_decider.CalculateUtility(
                UtilityAttackCase.ForDamagePrediction(attacker, tile, attacked[i], prediction, null), utilityDefinition.Buckets[0],
                (attack, utility) => utility.EvaluateAttack(attack));
        }
        return StableOrder.By(attacked, keys);
    }
}
