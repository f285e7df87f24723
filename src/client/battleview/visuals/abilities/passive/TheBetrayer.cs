using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit is out of control and attacks its own side.</summary>
[Shows(TriggeredAbilityType.TheBetrayer), Shows(EffectType.TheBetrayer)]
public sealed class TheBetrayerVisuals : ExtraAttackVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;

    /// <summary>The unit may have died from the reaction to its attack.</summary>
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit | AbilityVisualsOption.NeedsNormalAttackVisuals);

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return HasFallen ? Blow() : base.Show();
    }
}
