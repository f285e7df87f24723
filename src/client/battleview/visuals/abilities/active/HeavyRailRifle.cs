using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires two parallel shots. If the target has moved away, they miss it, and a machine is only shaken.</summary>
[Shows(TriggeredAbilityType.HeavyRailRifle_Attack)]
public sealed class HeavyRailRifle_AttackVisuals : DelayedAbilityVisuals
{
    /// <summary>A missed target is named in this group, which has no hit then.</summary>
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.Ability_AtomicGroup) ?? RootGroup;
    public override IBoardElementView? GetInitialTarget() => base.GetInitialTarget() ?? (AUnitView?)Utils.Stream.Info.GetUnit(TagKey.Damage_Safe_Target_Unit_Id) ?? Machine;
    protected override IEnumerator Show() =>
        HitTargets.Count > 0 ? Shot(isDouble: true) : GetInitialTarget() is MachineView machine ? Jolt(machine, isDouble: true) : Miss((GetInitialTarget() as UnitView)!, isDouble: true);

    /// <summary>The target if it is a machine. It can be found only by the loss of its mark.</summary>
    private MachineView? Machine => GetStepMessagesRecursively(StepType.LoseEffect).Select(step => Utils.Board.Units.GetMachine(step.EntityId)).OfType<MachineView>().FirstOrDefault();
}

[Shows(ActiveAbilityType.HeavyRailRifle)]
public sealed class HeavyRailRifleVisuals : AimAbilityVisuals;
