using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Two rails side by side. Whoever moved away is missed, and sees it.</summary>
[Shows(TriggeredAbilityType.HeavyRailRifle_Attack)]
public sealed class HeavyRailRifle_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>Whom it misses is told there, without a blow.</summary>
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;
    public override IBoardElementView? GetInitialTarget() => base.GetInitialTarget() ?? Utils.Stream.Info.GetUnit(TagKey.Damage_Safe_Target_Unit_Id);
    protected override IEnumerator Show() => HitTargets.Count > 0 ? Shot(isDouble: true) : Miss((GetInitialTarget() as UnitView)!, isDouble: true);
}

[Shows(ActiveAbilityType.HeavyRailRifle)]
public sealed class HeavyRailRifleVisuals : AimAbilityVisuals;
