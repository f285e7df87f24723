using KalnCore;

namespace KalnBattle.AI;

// Utilities of a tile for the units around it, and for a few things on it

/// <summary>Base of utilities that score the friends with a certain passive ability around a tile.</summary>
public abstract class ATriggeredAbilityUtility(TriggeredAbilityType abilityType, string utilityPerUnit) : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit || !AppliesTo(unit)) return OK;
        int count = 0;
        foreach (var other in GetUnitsWithUtilityForMove(utilityMovementCase))
            if (other.HasTriggeredAbility(abilityType) && other.IsFriend(unit, State) && !other.Equals(unit)) count++;
        return count * GetUtilityValue(utilityPerUnit);
    }

    protected virtual bool AppliesTo(IEntity unit) => true;

    /// <summary>The units that are considered. Only friends with the ability count, and never the moving unit itself.</summary>
    protected virtual IEnumerable<IEntity> GetUnitsWithUtilityForMove(UtilityMovementCase movement) => GetAdjacentTargetableUnits(movement);
}

public sealed class PsychicFortressUtility() : ATriggeredAbilityUtility(TriggeredAbilityType.PsychicFortress, "AdjacentFriendly");

public sealed class BodjitForceFieldUtility() : ATriggeredAbilityUtility(TriggeredAbilityType.BodjitForceField, "AdjacentFriendly");

/// <summary>Summoned units with the ability count from two tiles away.</summary>
public sealed class DefenderOfTheCommonWealUtility() : ATriggeredAbilityUtility(TriggeredAbilityType.DefenderOfTheCommonWeal, "PerUnitWithAbilityInRange")
{
    private const int SummonRange = 2;

    protected override IEnumerable<IEntity> GetUnitsWithUtilityForMove(UtilityMovementCase movement)
    {
        foreach (var other in GetAdjacentTargetableUnits(movement))
            if (!other.HasTrait(UnitTrait.Summon)) yield return other;
        foreach (var other in Query.GetSurroundingUnits(movement.MovementTile, SummonRange))
            if (other.HasTrait(UnitTrait.Summon) && other.MatchesUnitSelectionType(UnitSelectionType.OnlyAliveAndTargetable, State)) yield return other;
    }
}

public sealed class SaviorProtocolsUtility() : ATriggeredAbilityUtility(TriggeredAbilityType.SaviorProtocols, "PerUnitWithAbilityInRange")
{
    public static bool CanBeProtector(IEntity unit) => unit.HasTrait(UnitTrait.Hero) && unit.HasFaction(UnitFaction.Vuo);

    protected override bool AppliesTo(IEntity unit) => CanBeProtector(unit);
}

/// <summary>Base of utilities that score the effects on friends around a tile.</summary>
/// <param name="range">The distance of the friends; 0 for adjacent ones.</param>
public abstract class AUnitEffectsUtility(int range) : PlaceUtility
{
    private Dictionary<EffectType, Fix64> OfEffects => field ??= GetUtilityValues<EffectType>();

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        if (utilityMovementCase.Unit is not { } unit || !IsAnyThere()) return total;
        var tiles = utilityMovementCase.MovementPosition.Tiles;
        foreach (var friend in range == 0 ? Query.GetAdjacentUnits(tiles) : Query.GetSurroundingUnits(tiles, range))
        {
            if (friend.Equals(unit) || !friend.IsFriend(unit, State) || !friend.MatchesUnitSelectionType(UnitSelectionType.OnlyAliveAndTargetable, State))
                continue;
            foreach (var effect in friend.GetOwnedEffects(State)) total += OfEffects.GetValueOrDefault(effect.GetComponent<EffectComponent>().EffectType);
        }
        return total;
    }

    /// <summary>Whether any weighted effect is in play. Few battles have one, and this check is cheaper than the search for neighbours.</summary>
    private bool IsAnyThere()
    {
        foreach (var effect in State.GetPool(EntityPool.PlayingEffects))
            if (OfEffects.ContainsKey(effect.GetComponent<EffectComponent>().EffectType)) return true;
        return false;
    }
}

public sealed class UnitEffectsAdjacentUtility() : AUnitEffectsUtility(range: 0);

public sealed class UnitEffectsSurroundingUtility() : AUnitEffectsUtility(range: 1);

public sealed class UnitEffectsRangedUtility() : AUnitEffectsUtility(range: 2);

/// <summary>
/// Keeps friends apart while an enemy can still use an ability that hits several of them at once. The weights are named after such abilities. Positions for an attack are not scored, because the attack counts more.
/// </summary>
public sealed class KeepApartUtility : BaseUtility
{
    private Dictionary<ActiveAbilityType, Fix64> OfAbilities => field ??= GetUtilityValues<ActiveAbilityType>();

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase is not { Unit: { } unit, AbilityType: null }) return OK;
        int friends = 0;
        foreach (var other in utilityMovementCase.GetAdjacentUnits(Query))
            if (!other.Equals(unit) && other.IsFriend(unit, State) && !other.HasTrait(UnitTrait.Summon)) friends++;
        return friends == 0 ? OK : friends * GetWorstThreat(unit);
    }

    private Fix64 GetWorstThreat(IEntity unit)
    {
        var worst = Fix64.Zero;
        foreach (var enemy in State.GetAllEnemyUnitsOfUnit(unit))
        {
            if (enemy.IsDead(State)) continue;
            foreach (var ability in enemy.GetComponent<ActiveAbilityComponent>().Abilities)
                if (ability.CanStillBeUsed && OfAbilities.TryGetValue(ability.AbilityName, out var weight)) worst = Fix64.Min(worst, weight);
        }
        return worst;
    }
}

public sealed class RoyalGuard_AvoidAdjacentEnemiesUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        GetAdjacentTargetableUnits(utilityMovementCase).Count(other => IsOpponent(utilityMovementCase.Unit, other)) * GetUtilityValue("AdjacentEnemy");
}

public sealed class SwornProtector_AvoidAdjacentEnemiesUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        GetAdjacentTargetableUnits(utilityMovementCase).Count(other => IsOpponent(utilityMovementCase.UnitOrParent, other)) * GetUtilityValue("AdjacentEnemy");
}

/// <summary>Scores toadstools next to the tile, whichever side they belong to.</summary>
public sealed class AdjacentToadstoolUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        GetAdjacentTargetableUnits(utilityMovementCase).Count(other => other.HasTriggeredAbility(TriggeredAbilityType.ToadstoolSpores))
        * GetUtilityValue("AdjacentToadstool");
}

/// <summary>Scores tree ancients next to the tile, whichever side they belong to, if the unit needs healing.</summary>
public sealed class AdjacentTreeAncientHealUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit) return OK;
        int trees = GetAdjacentTargetableUnits(utilityMovementCase).Count(other => other.HasTriggeredAbility(TriggeredAbilityType.TreeAncientHeal));
        return trees > 0 && Query.UnitCanBeHealed(unit, HealScope.Unit) ? trees * GetUtilityValue("AdjacentTreeAncient") : OK;
    }
}

/// <summary>Prefers tiles next to enemies, with one weight for ranged and one for melee enemies, and avoids staying.</summary>
public sealed class DevoutPush_AdjacentRangedEnemies : BaseUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.StaysOnTile(State)) return -10;
        var total = Fix64.Zero;
        foreach (var other in GetAdjacentTargetableUnits(utilityMovementCase))
            if (IsOpponent(utilityMovementCase.Unit, other))
                total += GetUtilityValue(other.HasRangedWeapon() ? "DEVOUTPUSH_AdjacentRangedEnemy" : "DEVOUTPUSH_AdjacentMeleeEnemy");
        return total;
    }
}

public sealed class CapturePointTileUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (!utilityMovementCase.MovementTile.IsTerritoryTile()) return OK;
        return GetUtilityValue(
            utilityMovementCase.IsSummonOrSpawningSummon() || utilityMovementCase.Unit?.HasTrait(UnitTrait.Object) == true
                ? "summons_dislike_capture_points"
                : "heroes_on_capture_points");
    }
}

public sealed class ContaminatedUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.Unit is { } unit && utilityMovementCase.MovementTile.IsOwnerOfEffect(State, EffectType.Contaminated, onlyActive: false)
        && !Query.IsUnitImmuneTo(unit, EffectType.Contaminated) ? GetUtilityValue("AffectedUnit") : OK;
}

/// <summary>Avoids a tile on which a friend will come back to life.</summary>
public sealed class EchoesFromTheVoid_FriendliesAvoidGhostUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.MovementTile.GetOwnedEffect(State, EffectType.EchoesFromTheVoid_Revive) is { } ghost
        && State.Get(ghost.GetComponent<EffectComponent>().SourceUnitId).IsFriend(utilityMovementCase.Unit, State) ? GetUtilityValue("GhostTile") : OK;
}

public sealed class AttractMechanicalsUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit || !unit.HasTrait(UnitTrait.Mechanical)) return OK;
        foreach (var other in utilityMovementCase.GetAdjacentUnits(Query))
            if (!other.Equals(unit) && other.IsFriend(unit, State) && other.HasActiveAbility(ActiveAbilityType.PraxillaImperatives))
                return GetUtilityValue("Marshal_AttractMechanicals");
        return OK;
    }
}

public sealed class AttractToDecoysUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit || !utilityMovementCase.MovementTile.GetSteppableUnit(State, out var steppable)
            || steppable.IsEnemy(unit, State) || !unit.HasFaction(UnitFaction.Vessikors)) return OK;
        foreach (var other in Query.GetAllAliveUnits())
            if (other.IsFriend(unit, State) && other.HasTriggeredAbility(TriggeredAbilityType.DecoysAndMisdirection))
                return GetUtilityValue("DecoysAndMisdirection_FriendlyVKCLikeDecoys");
        return OK;
    }
}
