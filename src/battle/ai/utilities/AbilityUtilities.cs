/*
 * Scores movement tiles, attacks and repairs by rules that belong to particular abilities. Two of
 * the classes hold no rules themselves: they load a playbook for each passive ability or special
 * behaviour of the unit and add up what it answers. The others test the case directly and return
 * configured weights, or a neutral value if their condition does not hold. The sign of a weight
 * decides whether a tile or target is sought or avoided, so the configuration matters as much as
 * the code.
 */
using KalnCore;

namespace KalnBattle.AI;

// Utilities from the playbooks of a unit's passive abilities and special behaviour, and for single abilities

/// <summary>Adds up the answers of the playbooks of a unit's passive abilities.</summary>
public sealed class TriggeredAbilitiesUtility : BaseUtility
{
    /// <summary>
    /// The weights are read by the playbooks, which receive Config, and not by this class.
    /// </summary>
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        if (utilityMovementCase.Unit is not { } unit) return total;
        // Abilities without a playbook are skipped. If an ability is listed twice, its playbook
        // counts twice.
        foreach (var ability in unit.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (PlaybookDatabase.LoadPlaybook(ability.Type) is { } playbook) total += playbook.CalculateMovementUtility(utilityMovementCase, Config);
        return total;
    }

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var total = Fix64.Zero;
        if (utilityAttackCase.Caster is not { } caster) return total;
        foreach (var ability in caster.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (PlaybookDatabase.LoadPlaybook(ability.Type) is { } playbook) total += playbook.CalculateAttackUtility(utilityAttackCase, Config);
        return total;
    }

    /// <summary>
    /// Both sides have a say: first the abilities of the repairing unit, then those of the repaired
    /// one, through a separate playbook method.
    /// </summary>
    public override Fix64 EvaluateRepair(UtilityAttackCase utilityAttackCase)
    {
        var total = Fix64.Zero;
        if (utilityAttackCase.Caster is not { } caster) return total;
        foreach (var ability in caster.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (PlaybookDatabase.LoadPlaybook(ability.Type) is { } playbook) total += playbook.CalculateRepairUtility(utilityAttackCase, Config);
        // The target's playbooks are asked only if there is a caster, because of the early return
        // above.
        foreach (var ability in utilityAttackCase.Target.GetComponent<TriggeredAbilityComponent>().Abilities)
            if (PlaybookDatabase.LoadPlaybook(ability.Type) is { } playbook) total += playbook.CalculateRepairUtilityForTarget(utilityAttackCase, Config);
        return total;
    }
}

/// <summary>Adds up the answers of the playbooks of a unit's special behaviour.</summary>
public sealed class UnitSpecificBehavioursUtility : BaseUtility
{
    /// <summary>
    /// As with passive abilities, the playbooks read the weights from the Config that they are
    /// given.
    /// </summary>
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        if (utilityMovementCase.Unit is not { } unit) return total;
        // A behaviour without a playbook adds nothing.
        foreach (var behaviour in unit.GetUnitSpecificBehaviours())
            if (PlaybookDatabase.LoadPlaybook(behaviour) is { } playbook) total += playbook.CalculateMovementUtility(utilityMovementCase, Config);
        return total;
    }

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var total = Fix64.Zero;
        if (utilityAttackCase.Caster is not { } caster) return total;
        foreach (var behaviour in caster.GetUnitSpecificBehaviours())
            if (PlaybookDatabase.LoadPlaybook(behaviour) is { } playbook) total += playbook.CalculateAttackUtility(utilityAttackCase, Config);
        return total;
    }
}

/// <summary>
/// Scores a tile for a summoned unit by its neighbours, seen from the parent's side, as the
/// summoned unit is not on the board yet.
/// </summary>
public sealed class EarlyWarningOverride_SpawnSummmonUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        if (utilityMovementCase.Parent is not { } parent) return total;
        foreach (var other in utilityMovementCase.GetAdjacentUnits(Query))
        {
            // Enemies are sorted out first, so only other units are tested as protectors. Each
            // neighbour adds one weight at most: two enemies and one protector give twice the
            // first weight plus the second.
            if (other.IsEnemy(parent, State)) total += GetUtilityValue("EarlyWarningOverride_AdjacentEnemy");
            else if (SaviorProtocolsUtility.CanBeProtector(other)) total += GetUtilityValue("EarlyWarningOverride_AdjacentVuoFriends");
        }
        return total;
    }
}

/// <summary>Scores a tile for a summoned drone. It should be near the parent, away from enemies, and next to friends that protect it.</summary>
public sealed class RK36SniperDroneSquad_SpawnTileUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var parent = utilityMovementCase.Parent;
        // The distance is negated, so a positive weight is a cost per tile: at distance 3 and
        // weight 2 the value starts at -6.
        var value = -(Fix64)Query.GetDistance(parent.GetMainTile(State), utilityMovementCase.MovementTile)
            * GetUtilityValue("RK36SniperDroneSquad_AdjacentToParent");
        var adjacent = utilityMovementCase.GetAdjacentUnits(Query);
        // This must be known before the loop, because one enemy anywhere around the tile cancels
        // the two range bonuses for all friends.
        bool isSafe = !adjacent.Exists(other => other.IsEnemy(parent, State));
        if (isSafe) value += GetUtilityValue("RK36SniperDroneSquad_NoAdjacentEnemy");
        foreach (var friend in adjacent)
        {
            if (!friend.IsFriend(parent, State)) continue;
            if (isSafe && friend.HasTriggeredAbility(TriggeredAbilityType.StructuralAnalyser))
                value += GetUtilityValue("RK36SniperDDroneSquad_InRangeOfStructuralAnalyser");
            if (isSafe && friend.HasTriggeredAbility(TriggeredAbilityType.DefenderOfTheCommonWeal))
                value += GetUtilityValue("RK36SniperDDroneSquad_InRangeOfDefenderOfTheCommonWeal");
            // Unlike the bonuses above, this one also counts next to enemies, where protection is
            // of use.
            if (SaviorProtocolsUtility.CanBeProtector(friend)) value += GetUtilityValue("RK36SniperDroneSquad_AdjacentToVuo");
        }
        return value;
    }
}

/// <summary>
/// Weighs burning and healing tiles for units with the Molten Form ability.
/// </summary>
public sealed class MoltenForm_TilesUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        // The comparison with true covers both a missing unit and a unit without the ability.
        if (utilityMovementCase.Unit?.HasTriggeredAbility(TriggeredAbilityType.MoltenForm) != true) return total;
        var tile = utilityMovementCase.MovementTile;
        // The two checks are independent, so a tile with both effects gets the sum of both
        // weights. Inactive effects count too.
        if (tile.HasEffect(State, EffectType.Fire, onlyActive: false)) total += GetUtilityValue("MoltenForm_ResistFireTiles");
        if (tile.HasEffect(State, EffectType.FirstAidHeal, onlyActive: false)) total += GetUtilityValue("MoltenForm_AvoidHealingTiles");
        return total;
    }
}

/// <summary>
/// Applies a weight to tiles with a phantasm whose bonded unit is a friend of the moving unit.
/// </summary>
public sealed class Phantasm_AvoidFriendlyPhantasmUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.Unit is { } unit && utilityMovementCase.MovementTile.HasEffect(State, EffectType.Phantasm, onlyActive: false)
        && GetPhantasmUnit(utilityMovementCase.MovementTile).IsFriend(unit, State) ? GetUtilityValue("Phantasm_AvoidFriendlyPhantasm") : OK;

    /// <summary>
    /// The effect itself does not tell the side, so the unit is found through the bond. Only the
    /// first active effect on the tile is looked at, and without one, or without a bond, the result
    /// is null.
    /// </summary>
    private IEntity? GetPhantasmUnit(IEntity tile) =>
        Query.GetActiveEffects(EffectType.Phantasm, tile) is [var effect, ..] && effect.TryGetComponent(out BondComponent? bond)
            ? State.Get(bond.BondedEntityId)
            : null;
}

/// <summary>
/// Scores a tile in proportion to the enemies next to it: three enemies at a weight of 5 give 15.
/// </summary>
public sealed class RammingSpeed_MostAdjacentEnemies : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.GetAdjacentUnits(Query).Count(other => other.IsEnemy(utilityMovementCase.Unit, State)) * GetUtilityValue("RAMMINGSPEED_AdjacentEnemy");
}

/// <summary>
/// Applies a weight to targets that own the active minimal health effect, whoever the attacker is.
/// </summary>
public sealed class HypersensoryAbilities_BonusForFirstAttackUtility : BaseUtility
{
    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) =>
        utilityAttackCase.Target.IsOwnerOfEffect(State, EffectType.HypersensoryAbilities_MinimalHealth, onlyActive: true)
            ? GetUtilityValue("HypersensoryAbilities_BonusForFirstAttack")
            : OK;
}

/// <summary>Prefers positions from which a machine attacks next to friends that gain from it.</summary>
public sealed class OptimizedGait_AdjacentFriendsUtility : BaseUtility
{
    /// <summary>
    /// The score grows with each adjacent friend that has the ability, and depends on the tile of
    /// the attack, not on the target.
    /// </summary>
    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var caster = utilityAttackCase.Caster;
        // Casters that are not machines, and attacks without a caster tile, stay neutral.
        if (!caster.IsMechanical() || utilityAttackCase.CasterTile is not { } tile) return OK;
        return Query.GetAdjacentFriends(tile, caster).Count(friend => friend.HasTriggeredAbility(TriggeredAbilityType.OptimizedGait))
            * GetUtilityValue("OptimizedGait_AdjacentFriends");
    }
}

/// <summary>Avoids targets that are ready to strike back.</summary>
public sealed class TanglithNet_FirstAttack : BaseUtility
{
    /// <summary>
    /// An attack without a caster position stays neutral. Only an active counterattack effect
    /// counts, so a target whose effect is inactive is not avoided.
    /// </summary>
    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) =>
        !utilityAttackCase.CasterPosition.IsEmpty()
        && utilityAttackCase.Target.IsOwnerOfEffect(State, EffectType.TanglithNet_CounterAttack, onlyActive: true)
            ? GetUtilityValue("TANGLITHNET_AdjacentActiveEffect")
            : OK;
}
