/*
 * Scores tiles, and in a few cases attacks, for units whose passive abilities depend on where they
 * stand. CalculateMovementUtility typically counts neighbours or checks the tile and multiplies by
 * a named weight from UtilityConfig, so the sign of the weight decides between liking and
 * disliking. FilterMovementTiles works differently: it narrows the list of positions itself. The
 * state still shows the mover on its old tile while a new one is scored, which is why several
 * counts exclude it or treat its tile specially.
 */
using KalnCore;

namespace KalnBattle.AI;

// Passive abilities that make some places better for their owner than others.

/// <summary>For owners who like, or dislike, enemies beside their main tile.</summary>
/// <param name="weight">The name of what each of them is worth.</param>
public abstract class EnemiesBesideTilePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    /// <summary>
    /// The value is linear: with a weight of -20, three adjacent enemies give -60. Only neighbours
    /// of the main tile count, which matters for units that cover several tiles.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.MovementTile, utilityCase.Mover).Count * utilityConfig.Get(weight);
}

public sealed class CloseCombatWeaknessPlaybook()
    : EnemiesBesideTilePlaybook<CloseCombatWeakness_AddEffectAbility>(TriggeredAbilityType.CloseCombatWeakness, "CLOSECOMBATWEAKNESS_PerAdjacentEnemy");

public sealed class LegacyOfCombatPlaybook()
    : EnemiesBesideTilePlaybook<LegacyOfCombatAbility>(TriggeredAbilityType.LegacyOfCombat, "LegacyOfCombat_LikesAdjacentEnemies");

/// <summary>Never walks less than it can.</summary>
public sealed class RunsAroundPlaybook() : EnemiesBesideTilePlaybook<EmptyTriggeredAbility>(TriggeredAbilityType.RunsAround, "RUNSAROUND_AdjacentEnemy")
{
    /// <summary>
    /// Narrowing the list comes on top of the score for adjacent enemies, which then only ranks the
    /// positions that remain.
    /// </summary>
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles) =>
        FilterMovementTilesForMaxMovement(unit, ref allMovementTiles);
}

/// <inheritdoc cref="RunsAroundPlaybook"/>
public sealed class RunsAwayPlaybook() : EnemiesBesideTilePlaybook<EmptyTriggeredAbility>(TriggeredAbilityType.RunsAway, "RUNSAWAY_AdjacentEnemy")
{
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles) =>
        FilterMovementTilesForMaxMovement(unit, ref allMovementTiles);
}

public sealed class ArchContaminatorPlaybook() : TriggeredAbilityPlaybook<ArchContaminatorAbility>(TriggeredAbilityType.ArchContaminator)
{
    /// <summary>
    /// Passes the whole position instead of the main tile, so a unit with several tiles also counts
    /// enemies that touch its other tiles.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentEnemies(utilityCase.MovementPosition, utilityCase.Mover).Count * utilityConfig.Get("ARCHCONTAMINATOR_AdjacentEnemy");
}

/// <summary>For owners who like tiles with an effect, active or not.</summary>
/// <param name="weight">The name of what such a tile is worth.</param>
public abstract class LikesTileEffectPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, EffectType effectType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    /// <summary>
    /// The weight is granted once if the effect is present and 0 otherwise, however many such
    /// effects the tile has. Only the main tile is examined.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasEffect(State, effectType, onlyActive: false) ? utilityConfig.Get(weight) : 0;
}

public sealed class CamoCloakPlaybook()
    : LikesTileEffectPlaybook<CamoCloakAbility>(TriggeredAbilityType.CamoCloak, EffectType.LightCover, "CAMOCLOAK_LightCover");

public sealed class CloudOfFliesPlaybook() : LikesTileEffectPlaybook<CloudOfFlies_DamageReductionAbility>(
    TriggeredAbilityType.CloudOfFlies, EffectType.Contaminated, "CloudOfFlies_LikesContamination");

public sealed class RadZoneCorpsPlaybook() : LikesTileEffectPlaybook<RadZoneCorps_EndTurnAbility>(
    TriggeredAbilityType.RadZoneCorps, EffectType.Contaminated, "RADZONECORPS_LikesContamination");

public sealed class Brem_CamouflagePlaybook() : TriggeredAbilityPlaybook<Brem_CamouflageAbility>(TriggeredAbilityType.Brem_Camouflage)
{
    /// <summary>
    /// Grass is recognised by a triggered ability on the tile, not by an effect, so the shared
    /// class for tile effects cannot serve here.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasTriggeredAbility(TriggeredAbilityType.DryBushFireSpread) ? utilityConfig.Get("CAMOUFLAGE_Grass") : 0;
}

// Near friends

public sealed class PreCalibratedPurgeSolutionPlaybook()
    : TriggeredAbilityPlaybook<PreCalibratedPurgeSolutionAbility>(TriggeredAbilityType.PreCalibratedPurgeSolution)
{
    /// <summary>
    /// Neighbours are taken around the whole position, and a friend counts only if it has the named
    /// triggered ability. Two such friends give twice the weight.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementPosition, utilityCase.Mover)
            .Count(friend => friend.HasTriggeredAbility(TriggeredAbilityType.VengeanceForTheSerathon))
        * utilityConfig.Get("HestovarTrimmet_AdjacentRiggomant");
}

/// <summary>Likes the crates that it can use up.</summary>
public sealed class PriorityReclamationPlaybook() : TriggeredAbilityPlaybook<PriorityReclamationAbility>(TriggeredAbilityType.PriorityReclamation)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        // The id comes from the ability's own configuration, so the score follows the ability if
        // its crate changes. Comparing ids without their level makes crates of all levels match.
        var crateId = Ability.Config.GetStringConstant(Const.unitId);
        return Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => friend.GetUnitIdWithoutLevel() == crateId)
            * utilityConfig.Get("PRIORITYRECLAMATION_LikesAdjacentCrate");
    }
}

/// <summary>Likes those it can heal, the more so if they need it.</summary>
public sealed class CrimsonPriestPlaybook() : TriggeredAbilityPlaybook<CrimsonPriestAbility>(TriggeredAbilityType.CrimsonPriest)
{
    /// <summary>
    /// Both weights add up for a damaged friend. With weights of 10 and 15, one healthy and one
    /// damaged friend give 10 + (10 + 15) = 35; mechanical friends give nothing, damaged or not.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        int sum = 0;
        foreach (var friend in Query.GetAdjacentUnits(utilityCase.MovementTile, friendsOf: utilityCase.Mover))
        {
            if (friend.IsMechanical()) continue;
            sum += utilityConfig.Get("CrimsonPriest_AdjacentNonMechanicalFriend");
            if (friend.IsDamagedUnit()) sum += utilityConfig.Get("CrimsonPriest_AdjacentDamagedNonMechanicalFriend");
        }
        return sum;
    }
}

public sealed class HelveriBannerPlaybook() : TriggeredAbilityPlaybook<HelveriBannerAbility>(TriggeredAbilityType.HelveriBanner)
{
    /// <summary>
    /// The radius is read from the ability's configuration, so the score covers the same range as
    /// that constant. The centre tile is part of the search.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetSurroundingUnits(
            utilityCase.MovementTile, Ability.Config.GetNumberConstant(Const.range), friendsOf: utilityCase.Mover, includeCenter: true).Count
        * utilityConfig.Get("HelveriBanner_NearbyFriend");
}

public sealed class FirstAmongTraitorsPlaybook() : TriggeredAbilityPlaybook<FirstAmongTraitorsAbility>(TriggeredAbilityType.FirstAmongTraitors)
{
    /// <summary>
    /// The search includes the centre and may find the mover itself, so the mover is excluded
    /// before the trait is checked. Otherwise a unit with the Chaos trait would reward itself for
    /// staying near its old tile.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetSurroundingUnits(utilityCase.MovementTile, 1, friendsOf: utilityCase.Mover, includeCenter: true)
            .Count(friend => !friend.Equals(utilityCase.Mover) && friend.HasTrait(UnitTrait.Chaos))
        * utilityConfig.Get("FIRSTAMONGTRAITORS_SurroundingChaosFriend");
}

public sealed class RadSaturationPlaybook() : TriggeredAbilityPlaybook<RadSaturationAbility>(TriggeredAbilityType.RadSaturation)
{
    /// <summary>
    /// Friends are recognised by an active ability that they have, not by their unit id, so any
    /// unit with that ability counts.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => friend.HasActiveAbility(ActiveAbilityType.PraxillaImperatives))
        * utilityConfig.Get("RadSaturation_AdjacentMarshals");
}

public sealed class RelentlessMarchPlaybook() : TriggeredAbilityPlaybook<RelentlessMarchAbility>(TriggeredAbilityType.RelentlessMarch)
{
    /// <summary>
    /// The mover can appear beside its destination, because it still stands on its old tile.
    /// Without the exclusion, a single step would earn a friend that is not there afterwards.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => !friend.Equals(utilityCase.Mover))
        * utilityConfig.Get("RELENTLESSMARCH_AdjacentFriend");
}

/// <summary>Nothing is more important than friends.</summary>
public sealed class SereneUnifierPlaybook() : TriggeredAbilityPlaybook<SereneUnifierAbility>(TriggeredAbilityType.SereneUnifier)
{
    /// <summary>
    /// A constant in code, unlike the weights read from UtilityConfig elsewhere, so changes to the
    /// configuration do not affect it. Three adjacent friends are worth 303.
    /// </summary>
    private const int UtilityPerFriend = 101;

    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => !friend.Equals(utilityCase.Mover)) * UtilityPerFriend;
}

public sealed class SpotterPlaybook() : TriggeredAbilityPlaybook<SpotterAbility>(TriggeredAbilityType.Spotter)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        // Range and condition both come from the effect class itself, so the score follows the
        // effect's own rules. These calls only describe a selection; it is resolved by Count
        // below, with the mover as owner.
        var near = DSL.SurroundingUnits(
            DSL.Entity(utilityCase.MovementTile), Spotter_ExtraDmg_Effect.GetRange(Ability.Config), unique: true, includeCenter: false);
        return DSL.Filter(near, Spotter_ExtraDmg_Effect.UnitIsAffected(DSL, DSL.ActiveTarget)).Count(new AbilityEntities(owner: utilityCase.Mover))
            * utilityConfig.Get("SPOTTER_FriendlyAffectedUnitInRange");
    }
}

public sealed class StandVigilPlaybook() : TriggeredAbilityPlaybook<StandVigil_UpdateEffectRangeAbility>(TriggeredAbilityType.StandVigil)
{
    /// <summary>
    /// The range is calculated anew on each call and can therefore change with the state. Friends
    /// are searched around all tiles of the position, and the mover is left out.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var unit = utilityCase.Mover;
        // The unit fills every role in the context, so the range formula finds it whichever of
        // these roles it reads.
        int range = Ability.GetCurrentRange().Calculate(new AbilityEntities(caster: unit, actor: unit, target: unit, owner: unit));
        return Query.GetSurroundingFriends(unit, utilityCase.MovementPosition.Tiles, range).Count(friend => !friend.Equals(unit))
            * utilityConfig.Get("StandVigil_SurroundingFriend");
    }
}

/// <summary>One machine is as good as many.</summary>
public sealed class VengeanceForTheSerathonPlaybook()
    : TriggeredAbilityPlaybook<VengeanceForTheSerathonAbility>(TriggeredAbilityType.VengeanceForTheSerathon)
{
    /// <summary>
    /// Exists stops at the first match, so three mechanical friends are worth no more than one. The
    /// mover is excluded, or a mechanical unit could satisfy the condition by itself.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Exists(friend => !friend.Equals(utilityCase.Mover) && friend.IsMechanical())
            ? utilityConfig.Get("VengeanceForTheSerathon_LikesAdjacentMechanical")
            : 0;
}

// Near those who summoned them, or whom they summoned

public sealed class LifewardsPlaybook() : TriggeredAbilityPlaybook<LifewardsAbility>(TriggeredAbilityType.Lifewards)
{
    /// <summary>
    /// A mover without a parent unit fails the pattern and gets 0, so the adjacency query never
    /// sees a null parent.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Mover.GetParentUnit(State) is { } parent && Query.AreEntitiesAdjacent(utilityCase.MovementTile, parent)
            ? utilityConfig.Get("LIFEWARDS_AdjacentToAmarielle")
            : 0;
}

public sealed class ShockAssaultPlaybook() : TriggeredAbilityPlaybook<ShockAssaultAbility>(TriggeredAbilityType.ShockAssault)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        // Intersects the units beside the tile with the children of the caster, so summons of
        // other units do not count. The caster is known only through the context passed on the
        // next line, which must therefore name the mover.
        var summons = DSL.AdjacentUnits(DSL.Entity(utilityCase.MovementTile), unique: true) & DSL.Children(DSL.Caster);
        return summons.SelectUniqueUnits(new AbilityEntities(caster: utilityCase.Mover, actor: utilityCase.Mover)).Count
            * utilityConfig.Get("SHOCKASSAULT_AdjacentSummon");
    }
}

/// <summary>Likes room for its summons beside it, and those that are there already.</summary>
public sealed class TwyrraOstellePlaybook() : TriggeredAbilityPlaybook<TwyrraOstelleAbility>(TriggeredAbilityType.TwyrraOstelle)
{
    /// <summary>
    /// Adds two separate scores. With three free tiles, the mover's own old tile and one summon
    /// beside the destination, the result is four times the first weight plus once the second.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var (unit, tile) = (utilityCase.Mover, DSL.Entity(utilityCase.MovementTile));
        var summonId = Ability.Config.GetStringConstant(Const.unitId);
        int free = DSL.CanAddUnit(DSL.AdjacentTiles(tile)).Count(), summons = 0;
        foreach (var neighbour in DSL.AdjacentUnits(tile, unique: true).SelectUniqueUnits())
        {
            // The mover still blocks its old tile in the current state, so CanAddUnit did not
            // count that tile as free.
            if (neighbour.Equals(unit)) free++; // the tile that it leaves
            // Both conditions are needed: an enemy may have the same unit id. A friendly unit with
            // that id counts whoever summoned it.
            if (neighbour.IsFriend(unit, State) && neighbour.HasUnitId(summonId, State)) summons++;
        }
        return free * utilityConfig.Get("TWYRRAOSTELLE_FreeAdjacentHex") + summons * utilityConfig.Get("TWYRRAOSTELLE_AdjacentAliveSummon");
    }
}

/// <summary>Likes all who could fall beside it, for others rise in their place.</summary>
public sealed class DaUpheevinPlaybook() : TriggeredAbilityPlaybook<DaUpheevin_SummonAbility>(TriggeredAbilityType.DaUpheevin)
{
    private const int UtilityPerUnit = 20;

    /// <summary>
    /// Friends and enemies count alike. Units that already look like the summon are left out, so
    /// three neighbours with one of them among these give 2 * 20 = 40.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var summonId = DaUpheevin_SummonAbility.GetVisualId(Query, Ability.Config);
        return utilityCase.GetAdjacentUnits(Query).Count(unit => unit.GetVisualUnitId() != summonId) * UtilityPerUnit;
    }
}

/// <summary>Stays within reach of heroes of its faction, and above all of the one who summoned it.</summary>
public sealed class SaviorProtocolsPlaybook() : TriggeredAbilityPlaybook<SaviorProtocolsAbility>(TriggeredAbilityType.SaviorProtocols)
{
    private const int MaxDistance = 2;

    /// <summary>
    /// Restricts units without ranged weapons to positions with a protected unit within two tiles.
    /// A ranged unit keeps its full list.
    /// </summary>
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        if (unit.HasRangedWeapon()) return;
        var isProtected = Ability.TargetIsValidTrigger();
        var near = allMovementTiles.FindAll(
            position => Query.GetSurroundingUnits(position.Tiles, MaxDistance).Exists(other => IsProtected(isProtected, unit, other)));
        // The list is replaced only if something is left, so a unit with nobody in reach keeps its
        // original choices instead of having none.
        if (near.Count > 0) allMovementTiles = near;
    }

    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var isProtected = Ability.TargetIsValidTrigger();
        int sum = 0;
        foreach (var neighbour in utilityCase.GetAdjacentUnits(Query))
        {
            if (!IsProtected(isProtected, utilityCase.Mover, neighbour)) continue;
            sum += utilityConfig.Get("SAVIORPROTOCOLS_AdjacentVuoFriend");
            // This comes on top of the weight added above, so the parent is worth both weights
            // together. A parent that fails the protection check was already passed over and gets
            // neither.
            if (neighbour.Equals(utilityCase.Mover.GetParentUnit(State))) sum += utilityConfig.Get("SAVIORPROTOCOLS_AdjacentVuoParent");
        }
        return sum;
    }

    /// <summary>
    /// Only an active effect counts here, and the score depends on the target alone, not on the
    /// caster's position.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasEffect(State, EffectType.Lumivex, onlyActive: true) ? utilityConfig.Get("SAVIORPROTOCOLS_MarkedTarget") : 0;

    /// <summary>
    /// Asks the ability's own trigger, with the other unit as target and this one as owner. The
    /// filter and the movement score share this rule, so they agree on who is protected.
    /// </summary>
    private static bool IsProtected(AbilityTrigger isProtected, IEntity unit, IEntity other) =>
        isProtected.ShouldTrigger(new AbilityEntities(target: other, owner: unit), EventTriggerType.Custom);
}

/// <summary>Goes nowhere but beside the one whom it protects, as long as there is room.</summary>
public sealed class SwornProtector_ProtectPlaybook() : TriggeredAbilityPlaybook<SwornProtector_ProtectAbility>(TriggeredAbilityType.SwornProtector_Protect)
{
    private static readonly int _nonAdjacentMalus = (int)BaseUtility.REJECT;

    /// <summary>
    /// Movement and attacks use the same position score, so an attack from a distant tile is held
    /// back as much as a walk there.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        GetPositionUtility(utilityCase.Mover, utilityCase.MovementTile);

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        GetPositionUtility(utilityCase.Caster, utilityCase.CasterTile);

    private int GetPositionUtility(IEntity caster, IEntity? tile)
    {
        // No penalty applies without a living parent or when the tile is already beside it. The
        // pattern also ensures that parent is not null in the calls that follow.
        if (caster.GetParentUnit(State) is not { } parent || parent.IsDead(State) || Query.AreEntitiesAdjacent(tile, parent)) return 0;
        var current = caster.GetMainTile(State);
        // The unit's own tile counts as room although it is occupied, because the unit can simply
        // stay there. Any other tile must accept a unit and not be reserved; the && binds more
        // tightly than the ||, so these conditions do not apply to the unit's own tile.
        bool hasRoom = Query.GetAdjacentTiles(parent).Exists(
            place => place.Equals(current)
                || place.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) && !place.IsTileReserved());
        // With no place left beside the parent, a penalty would hit all reachable tiles without
        // helping the unit get closer.
        if (!hasRoom) return 0;
        // Staying scores one point better than going to another tile away from the parent, so the
        // unit does not wander without getting closer. The static Equals also accepts a null tile.
        return Equals(tile, current) ? _nonAdjacentMalus + 1 : _nonAdjacentMalus;
    }
}

// On the move

public sealed class BashorEadPlaybook() : TriggeredAbilityPlaybook<BashorEadAbility>(TriggeredAbilityType.BashorEad)
{
    private const int MinDistance = 2;

    /// <summary>
    /// Compares the distance between the old and new tile, not the length of the path. One tile
    /// away gives 0, two or more give 1, and going further adds nothing.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetDistance(utilityCase.Mover.GetMainTile(State), utilityCase.MovementTile) >= MinDistance ? 1 : 0;
}

public sealed class OstrevanSpecificBehaviourPlaybook : AUnitSpecificBehaviourPlaybook
{
    /// <summary>
    /// Every tile except the current one gets the same single point, so this favours moving at all
    /// but no direction.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) => utilityCase.StaysOnTile(State) ? 0 : 1;
}

// Neither places nor attacks are better or worse with these.

public sealed class RK36SniperDroneSquadPlaybook() : TriggeredAbilityPlaybook<RK36SniperDroneSquadAbility>(TriggeredAbilityType.RK36SniperDroneSquad);

public sealed class BouncePlaybook() : TriggeredAbilityPlaybook<BounceAbility>(TriggeredAbilityType.Bounce);

public sealed class ControlEdictPlaybook() : TriggeredAbilityPlaybook<ControlEdictAbility>(TriggeredAbilityType.ControlEdict);

public sealed class DecoysAndMisdirectionPlaybook()
    : TriggeredAbilityPlaybook<DecoysAndMisdirection_DamageEnemiesAbility>(TriggeredAbilityType.DecoysAndMisdirection);

public sealed class GalvanicFieldPlaybook() : TriggeredAbilityPlaybook<GalvanicFieldAbility>(TriggeredAbilityType.GalvanicField);

public sealed class OptimizedGaitPlaybook() : TriggeredAbilityPlaybook<OptimizedGaitAbility>(TriggeredAbilityType.OptimizedGait);
