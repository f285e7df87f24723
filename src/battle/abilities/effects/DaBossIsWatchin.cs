namespace KalnBattle;

/// <summary>Friends next to the owner deal more damage and ignore battle fatigue.</summary>
public sealed class DaBossIsWatchinEffect() : BonusEffect(TriggeredAbilityType.DaBossIsWatchin)
{
    protected override TargetsSelector Targets => AdjacentFriends;
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), DSL.OwnerIsActor);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}
