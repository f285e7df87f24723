using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.TheLantern_Attack)]
public sealed class TheLantern_AttackVisuals() : DelayedAbilityVisuals(Move.Beam)
{
    protected override string Pose => "LoadingIdle";
}

/// <summary>Its light will fall there. The sign lies on the ground, also where somebody stands: it hides no face.</summary>
[Shows(ActiveAbilityType.TheLantern)]
public sealed class TheLanternVisuals : PreparingVisuals
{
    protected override IEnumerator Show()
    {
        var places = GetConcerned().FindAll(other => other.How is Concern.Harm or Concern.Ground && !other.Message.WasExecuted).ConvertAll(other => other.Element is AUnitView { MainTile: { } tile } ? tile : other.Element);
        yield return Aim();
        foreach (var place in places) ShowThing("lantern", place, Gesture.Lie, 0.55f);
    }
}
