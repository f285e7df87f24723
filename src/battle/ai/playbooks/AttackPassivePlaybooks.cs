/*
 * Scores attacks and repairs for units with particular passive abilities, as a bonus that is zero
 * when the ability has nothing to gain. A playbook names its ability and TriggeredAbilityType in
 * its base constructor and overrides one calculation; only the last class is tied to a unit's
 * behaviour instead. The calculations keep no state and do not call one another. Weights are
 * mostly read from UtilityConfig by string key, so a changed key has to be changed in the
 * configuration as well.
 */
using KalnCore;

namespace KalnBattle.AI;

// Passive abilities that make some attacks and repairs better than others.

/// <summary>Likes charges after which there is room for its summons.</summary>
public sealed class AggressiveOnslaughtPlaybook() : TriggeredAbilityPlaybook<AggressiveOnslaught_SummonAbility>(TriggeredAbilityType.AggressiveOnslaught)
{
    /// <summary>
    /// Multiplies a configured weight by the number of usable tiles around the target. A missing
    /// target, a tile that is not adjacent to it, or an attack that is no charge ends with zero
    /// before any tile is counted.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        if (target == null || !Query.AreEntitiesAdjacent(tile, target) || !Query.WillBeCharging(caster, tile, target)) return 0;
        int free = Query.GetFreeAdjacentTiles(target)
            .Count(place => place.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false));
        // One place may be taken by then.
        int counted = Math.Min(free, Ability.Config.GetNumberConstant(Const.nrOfSummons) - 1);
        // With nrOfSummons at 0 the minimum above would be -1, and the product would become a
        // penalty. Math.Max keeps the bonus at zero or more.
        return Math.Max(counted, 0) * utilityConfig.Get("AggressiveOnslaught_PerFreeTileAfterCharge");
    }
}

/// <summary>Lays its eggs into those it kills, except into machines.</summary>
public sealed class BarbedOvipositorPlaybook() : TriggeredAbilityPlaybook<BarbedOvipositorAbility>(TriggeredAbilityType.BarbedOvipositor)
{
    /// <summary>
    /// The property pattern also fails on a missing prediction, so such an attack earns nothing. A
    /// certain kill and a merely possible one have separate weights.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.DamagePrediction is { MightBeKill: true } prediction && !utilityCase.Target.HasTrait(UnitTrait.Mechanical)
            ? utilityConfig.Get(prediction.WillBeKill ? "BARBEDOVIPOSITOR_DefinitelyKill" : "BARBEDOVIPOSITOR_PossibleKill")
            : 0;
}

/// <summary>Likes targets in a crowd, for it hits several.</summary>
public sealed class ShotsquallPlaybook() : TriggeredAbilityPlaybook<ShotsquallAbility>(TriggeredAbilityType.Shotsquall)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // The ability's reach comes from the ranged weapon, so a caster without one gets no bonus.
        // A weapon with no range value is treated as range 0.
        if (Query.FindRangedWeapon(utilityCase.Caster)?.Value is not { } weapon) return 0;
        return ShotsquallAbility.GetAllTargets(DSL, DSL.Direct(weapon.Range ?? 0))
                .Count(new AbilityEntities(caster: utilityCase.Caster, owner: utilityCase.Caster, target: utilityCase.Target))
            * utilityConfig.Get("SHOTSQUALL_AdjacentEnemies");
    }
}

/// <summary>Likes to attack from where a friendly decoy stands.</summary>
public sealed class CosmicHorrorPlaybook() : TriggeredAbilityPlaybook<CosmicHorror_OnMoveAbility>(TriggeredAbilityType.CosmicHorror)
{
    /// <summary>
    /// Looks at the unit on the tile the attack would start from. An empty tile fails the pattern
    /// and gives zero.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.CasterTile.GetUnit(State) is { } unit && unit.HasTrait(UnitTrait.Decoy) && unit.IsFriend(utilityCase.Caster, State)
            ? utilityConfig.Get("COSMICHORROR_StepOnDecoyToAttack")
            : 0;
}

/// <summary>One enemy beside the target is as good as many.</summary>
public sealed class ElectroShockPlaybook() : TriggeredAbilityPlaybook<ElectroShockAbility>(TriggeredAbilityType.ElectroShock)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.Target, utilityCase.Caster).Count > 0 ? utilityConfig.Get("ElectroShock_TargetHasAdjacentEnemy") : 0;
}

/// <summary>
/// Prefers targets that already carry the Neuroparasite effect, even where it is not active. The
/// bonus is a fixed 1 and cannot be tuned through the configuration.
/// </summary>
public sealed class NeuroparasitePlaybook() : TriggeredAbilityPlaybook<NeuroparasiteAbility>(TriggeredAbilityType.Neuroparasite)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasEffect(State, EffectType.Neuroparasite, onlyActive: false) ? 1 : 0;
}

/// <summary>
/// Rewards a melee attack for what the ability selects besides the target itself.
/// </summary>
public sealed class PrehensilePincerTailPlaybook() : TriggeredAbilityPlaybook<PrehensilePincerTailAbility>(TriggeredAbilityType.PrehensilePincerTail)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsMeleeAttack(utilityCase)) return 0;
        // The tiles of the planned position go into the context, so the count is valid for where
        // the caster would attack from, not for where it stands now.
        var context = new AbilityEntities(caster: utilityCase.Caster, target: utilityCase.Target, casterTiles: utilityCase.CasterPosition.Tiles);
        return Ability.GetTargets().Select(context).Count(entity => !Equals(entity.GetUnit(State), utilityCase.Target))
            * utilityConfig.Get("PEHENSILEPINCERTAIL_AdjacentFriend");
    }
}

/// <summary>Whom it repairs with pleasure, and whom it does not.</summary>
public sealed class SerathonsBlessingPlaybook() : TriggeredAbilityPlaybook<SerathonsBlessingAbility>(TriggeredAbilityType.SerathonsBlessing)
{
    /// <summary>
    /// The order of the checks matters: a target that has both abilities gets only the first value.
    /// The second check compares with this playbook's own ability type, so it concerns targets that
    /// have the same blessing.
    /// </summary>
    public override Fix64 CalculateRepairUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasTriggeredAbility(TriggeredAbilityType.PreCalibratedPurgeSolution)
            ? utilityConfig.Get("SerathonsBlessing_LikePreCalibratedPurgeSolution")
            : utilityCase.Target.HasTriggeredAbility(TriggeredAbilityType) ? utilityConfig.Get("SerathonsBlessing_DislikesRiggomant") : 0;
}

/// <summary>Being repaired does it twice as much good.</summary>
public sealed class CrackwispFieldPlaybook() : TriggeredAbilityPlaybook<CrackwispField_OnRepairAbility>(TriggeredAbilityType.CrackwispField)
{
    /// <summary>
    /// Evaluates the default RepairedAmount utility for the same case, so the amount counts once
    /// more on top of the regular repair score. The passed configuration is not used, so changes to
    /// it have no effect here.
    /// </summary>
    public override Fix64 CalculateRepairUtilityForTarget(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        UtilitiesDatabase.GetUtility(UtilityType.RepairedAmount, UtilityConfigCollectionType.Default).EvaluateRepair(utilityCase);
}

/// <summary>
/// Adds the configured weight once for each additional unit the ability would select. Units are
/// counted uniquely, so one that is selected through several tiles counts once; three units give
/// three times the weight, none gives zero.
/// </summary>
public sealed class RighteousRepugnancePlaybook() : TriggeredAbilityPlaybook<RighteousRepugnanceAbility>(TriggeredAbilityType.RighteousRepugnance)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        RighteousRepugnanceAbility.GetAdditionalTargets(DSL)
            .SelectUniqueUnits(new AbilityEntities(caster: utilityCase.Caster, target: utilityCase.Target)).Count
        * utilityConfig.Get("RIGHTEOUSREPUGNANCE_AdjacentEnemy");
}

/// <summary>Likes to keep down those who lie in wait, from afar.</summary>
public sealed class SuppressiveFirePlaybook() : TriggeredAbilityPlaybook<SuppressiveFireAbility>(TriggeredAbilityType.SuppressiveFire)
{
    /// <summary>
    /// An overwatch effect counts even while it is not active. Distance is judged from the tile of
    /// the planned attack, so the same target can earn the bonus from one tile and not from
    /// another.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasEffect(State, EffectType.Overwatch_AutoAttack, onlyActive: false)
        && !Query.AreEntitiesAdjacent(utilityCase.CasterTile, utilityCase.Target)
            ? utilityConfig.Get("SUPPRESSIVEFIRE_TargetWithOverwatch")
            : 0;
}

public sealed class GavruskSpecificBehaviourPlaybook : AUnitSpecificBehaviourPlaybook
{
    /// <summary>
    /// Only normal attacks on units with the Thessik trait earn anything; the bonus is a percentage
    /// of the predicted average damage.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!utilityCase.IsNormalAttack() || !utilityCase.Target.HasTrait(UnitTrait.Thessik)) return 0;
        // An average damage of 10 and a configured 25 give 10 * 25 / 100 = 2.5. Without a
        // prediction the result is 1, so the target still keeps a small preference.
        return utilityCase.DamagePrediction is { } prediction
            ? (Fix64)prediction.TotalDamage.Avg * utilityConfig.Get("Gavrusk_DamageToThessiksBonusPct") / 100
            : 1;
    }
}
