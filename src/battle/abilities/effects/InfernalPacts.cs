namespace KalnBattle;

/// <summary>Adds hits to the attacks of adjacent friends of chaos: to all attacks of daemons, and to ranged attacks of others.</summary>
public sealed class InfernalPacts_AdditionalHitsEffect() : AddedHitsEffect(TriggeredAbilityType.InfernalPacts)
{
    protected override TargetsSelector Targets
    {
        get
        {
            var friends = DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);
            return DSL.Unique(DSL.UnitsWithRangedWeapons(friends) + DSL.UnitsWithTrait(friends, UnitTrait.Daemon));
        }
    }

    protected override EffectAdditionalHits? AddedHits => Hits(
        OwnerAttacks & (DSL.IsRangedAttack() | DSL.HasTrait(DSL.Owner, UnitTrait.Daemon)), Variable(Var.minDmg), Variable(Var.maxDmg),
        Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits));
}
