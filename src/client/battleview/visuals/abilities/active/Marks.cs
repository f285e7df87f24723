using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

/// <summary>Whoever is controlled hangs on a string, and turns to whom he will strike.</summary>
[Shows(ActiveAbilityType.MindControl)]
public sealed class MindControlVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        var victim = GetInitialTarget() as UnitView;
        PersistentLineRenderer? line = null;
        if (!victim!.IsNullOrDisposed() && !Caster!.IsNullOrDisposed()) line = Utils.Effects.Instantiate.ShowLineRendererBetween(Caster, victim!, AbilityArt.Line(Element));
        try
        {
            yield return Curse();
            if (Utils.Stream.Info.GetUnit(TagKey.Custom_Unit_Id) is { } other && !victim!.IsNullOrDisposed()) yield return Utils.Actions.Rotate.WaitForUnitRotation(victim, other);
        }
        finally
        {
            if (line != null) Destroy(line.SceneObject);
        }
    }
}

/// <summary>Plasma covers the ground, and burns whoever treads there.</summary>
[Shows(ActiveAbilityType.MacroPlasmaIncinerator)]
public sealed class MacroPlasmaIncineratorVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Breathe("column");
        yield return Aim();
    }
}

/// <summary>Gone, and fear stays behind.</summary>
[Shows(ActiveAbilityType.FearOfTheUnseen)]
public sealed class FearOfTheUnseenVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Curse();
        yield return Teleport();
    }
}
