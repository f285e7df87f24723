/*
 * Steers movement for owners of triggered abilities by what lies on or beside a tile.
 * CalculateMovementUtility checks the surroundings of one possible move and returns a weight from
 * the config, in some cases multiplied by a count. RoyalGuardProtectPlaybook works differently and
 * narrows the list of tiles itself. The rows at the end register factories for playbooks whose
 * class name does not match the ability type.
 */
using KalnCore;

namespace KalnBattle.AI;

// Passive abilities of the earlier roster.

/// <summary>Likes enemies beside it, above all in darkness, but not those that it has beside it anyway.</summary>
public sealed class BladeSpinPlaybook() : TriggeredAbilityPlaybook<BladeSpinAbility>(TriggeredAbilityType.BladeSpin)
{
    /// <summary>
    /// Staying earns 0 because the present neighbours need no move. Otherwise the weights add up:
    /// three adjacent enemies, one of them in darkness, give three times the first weight plus once
    /// the second.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        if (utilityCase.StaysOnTile(State)) return 0;
        var (tile, context) = (DSL.Entity(utilityCase.MovementTile), new AbilityEntities(caster: utilityCase.Mover));
        return Ability.AdjacentEnemies(tile).Count(context) * utilityConfig.Get("BLADESPIN_LikesAdjacentEnemy")
            + Ability.AdjacentEnemiesInDarkness(tile).Count(context) * utilityConfig.Get("BLADESPIN_LikesAdjacentEnemyInDarknessAdditionally");
    }
}

/// <summary>
/// Supplies only the effect to look for and the name of its weight; the scoring is inherited.
/// </summary>
public sealed class BurnedByLightPlaybook()
    : LikesTileEffectPlaybook<BurnedByLightExtraDmgAbility>(TriggeredAbilityType.BurnedByLightAbility, EffectType.Darkness, "BURNEDBYLIGHT_LikeDarkness");

public sealed class CamouflagePlaybook() : TriggeredAbilityPlaybook<KalnCamouflageAbility>(TriggeredAbilityType.Camouflage)
{
    /// <summary>
    /// Either effect is enough, active or not, and a tile with both earns no more. Staying on such
    /// a tile is rewarded as well.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.MovementTile.HasEffect(State, EffectType.DryBush_DefenseBonus, onlyActive: false)
        || utilityCase.MovementTile.HasEffect(State, EffectType.Shrub_BonusDefense, onlyActive: false)
            ? utilityConfig.Get("CAMOUFLAGE_LikeShrubsAndDryBushes")
            : 0;
}

/// <summary>For owners who leave something on each tile that they come from.</summary>
/// <param name="weight">The name of what staying is worth.</param>
public abstract class DislikesStayingPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight)
    : TriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    /// <summary>
    /// The weight is returned unchanged for staying, and moving gets 0. It therefore has to be
    /// negative in the config to drive the owner away from its tile.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.StaysOnTile(State) ? utilityConfig.Get(weight) : 0;
}

public sealed class EggLayerPlaybook() : DislikesStayingPlaybook<EggLayerAbility>(TriggeredAbilityType.EggLayer, "EGGLAYER_DislikeStaying");

public sealed class LifeBlossomPlaybook() : DislikesStayingPlaybook<LifeblossomAbility>(TriggeredAbilityType.Lifeblossom, "LIFEBLOSSOM_DislikeStaying");

public sealed class HarmonizePlaybook() : TriggeredAbilityPlaybook<HarmonizeAbility>(TriggeredAbilityType.Harmonize)
{
    /// <summary>
    /// Only friends with this same ability count, so two of them among four neighbours give twice
    /// the weight. Staying gives 0 whoever is adjacent.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.StaysOnTile(State)
            ? 0
            : Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => friend.HasTriggeredAbility(TriggeredAbilityType))
                * utilityConfig.Get("HARMONIZE_HasAdjacentHarmonizeFriend");
}

public sealed class InspiringPresencePlaybook() : TriggeredAbilityPlaybook<InspiringPresenceAbility>(TriggeredAbilityType.InspiringPresence)
{
    /// <summary>
    /// Each adjacent friend adds the weight once, and staying is rated like moving, so good company
    /// can also hold the unit in place.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count * utilityConfig.Get("INSPIRINGPRESENCE_AdjacentFriend");
}

public sealed class TakeThisPlaybook() : TriggeredAbilityPlaybook<TakeThisAbility>(TriggeredAbilityType.TakeThis)
{
    /// <summary>
    /// The weight is given once, whether one friend is adjacent or four.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count > 0 ? utilityConfig.Get("TAKETHIS_AdjacentFriend") : 0;
}

/// <summary>Goes to summons that it can devour, to the enemies' first.</summary>
public sealed class NomNomPlaybook() : TriggeredAbilityPlaybook<NomNomAbility>(TriggeredAbilityType.NomNom)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        if (utilityCase.StaysOnTile(State)) return 0;
        var (tile, context) = (DSL.Entity(utilityCase.MovementTile), new AbilityEntities(caster: utilityCase.Mover));
        // Returning here gives the enemy's summon precedence: a tile beside both kinds earns this
        // weight alone, and their number does not matter.
        if (Ability.AdjacentEnemySummons(tile).Count(context) > 0) return utilityConfig.Get("NOMNOM_LikesAdjacentEnemySummon");
        return Ability.AdjacentFriendlySummons(tile).Count(context) > 0 ? utilityConfig.Get("NOMNOM_LikesAdjacentFriendlySummon") : 0;
    }
}

/// <summary>Keeps close to the one whom it protects.</summary>
public sealed class RoyalGuardProtectPlaybook() : TriggeredAbilityPlaybook<RoyalGuardProtectAbility>(TriggeredAbilityType.RoyalGuard_Summon_Protect)
{
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        // The tiles are narrowed only if the parent exists, is not dead and has a main tile;
        // otherwise the list stays as it was. It is passed by reference so that the filter can
        // replace it.
        if (unit.GetParentUnit(State) is { } parent && !parent.IsDead(State) && parent.GetMainTile(State) is { } anchor)
            MovementFilters.NarrowToAnchors(unit, [anchor], ref allMovementTiles, Query, Pathfinders);
    }
}

public sealed class StarPowerPlaybook() : TriggeredAbilityPlaybook<StarPowerAbility>(TriggeredAbilityType.StarPower);

/// <summary>Those whose playbooks are not named after their ability.</summary>
public sealed class OlderPassivePlaybookRows : IPlaybookRows
{
    /// <summary>
    /// Each row pairs a type with a factory, so a playbook is created only when the factory is
    /// called. The Lifeblossom names differ in the case of a single letter.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations)
    {
        registrations.Add(TriggeredAbilityType.BurnedByLightAbility, static () => new BurnedByLightPlaybook());
        registrations.Add(TriggeredAbilityType.Lifeblossom, static () => new LifeBlossomPlaybook());
        registrations.Add(TriggeredAbilityType.RoyalGuard_Summon_Protect, static () => new RoyalGuardProtectPlaybook());
    }
}
