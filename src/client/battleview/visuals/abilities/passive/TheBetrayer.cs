using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Nobody commands it any more: it goes for its own.</summary>
[Shows(TriggeredAbilityType.TheBetrayer), Shows(EffectType.TheBetrayer)]
public sealed class TheBetrayerVisuals : ExtraAttackVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return base.Show();
    }
}
