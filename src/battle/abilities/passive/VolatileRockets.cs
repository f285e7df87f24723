/*
 * Links two abilities through one stat: the repair ability is built with nrOfProjectiles_2, and
 * the volley reads its rocket count from the owner under that same constant, so both must name the
 * same one.
 */
namespace KalnBattle;

/// <summary>Fires rockets when the owner dies, one for each repair.</summary>
public sealed class VolatileRocketsAbility() : ProjectileVolleyAbility(GroupType.VolatileRockets, ActiveAbilityType.RocketBarrage)
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: false, triggerOnSteppable: false) & DSL.OwnerIsTarget;
    protected override int CountProjectiles(IEntity owner) => owner.GetAbilityStatModification(Const.nrOfProjectiles_2);
}

public sealed class VolatileRockets_Repair_ExtraProjectilesAbility()
    : ProjectileForRepairAbility(EffectType.VolatileRockets_ExtraProjectiles, Const.nrOfProjectiles_2);
