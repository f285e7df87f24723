using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.TheLantern_Attack)]
public sealed class TheLantern_AttackVisuals() : DelayedAbilityVisuals(Move.Beam)
{
    protected override string Pose => "LoadingIdle";
}

/// <summary>Marks the place of the coming ray. The mark lies on the ground, so it hides no unit.</summary>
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
