using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Nobody commands it any more: it goes for its own.</summary>
[Shows(TriggeredAbilityType.TheBetrayer), Shows(EffectType.TheBetrayer)]
public sealed class TheBetrayerVisuals : ExtraAttackVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;

    /// <summary>It may have fallen to the answer to its attack.</summary>
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit | AbilityVisualsOption.CanHandleNullCasterUnit | AbilityVisualsOption.NeedsNormalAttackVisuals);

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return HasFallen ? Blow() : base.Show();
    }
}
