using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Two rails side by side. Whoever moved away is missed, and sees it; a machine is only shaken.</summary>
[Shows(TriggeredAbilityType.HeavyRailRifle_Attack)]
public sealed class HeavyRailRifle_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>Whom it misses is told there, without a blow.</summary>
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;
    public override IBoardElementView? GetInitialTarget() => base.GetInitialTarget() ?? (AUnitView?)Utils.Stream.Info.GetUnit(TagKey.Damage_Safe_Target_Unit_Id) ?? Machine;
    protected override IEnumerator Show() =>
        HitTargets.Count > 0 ? Shot(isDouble: true) : GetInitialTarget() is MachineView machine ? Jolt(machine, isDouble: true) : Miss((GetInitialTarget() as UnitView)!, isDouble: true);

    /// <summary>Nothing but its mark tells of it.</summary>
    private MachineView? Machine => GetStepMessagesRecursively(StepType.LoseEffect).Select(step => Utils.Board.Units.GetMachine(step.EntityId)).OfType<MachineView>().FirstOrDefault();
}

[Shows(ActiveAbilityType.HeavyRailRifle)]
public sealed class HeavyRailRifleVisuals : AimAbilityVisuals;
