/*
 * Prepares an attack with one ability and releases it with the other as a wave from the caster,
 * after showing a ward on each spared unit.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack)]
public sealed class TheWrathOfUlveshUnleashed_AttackVisuals : DelayedAbilityVisuals
{
    protected override string Pose => "Unleashed";

    protected override IEnumerator Show()
    {
        // The spared units come from the info steps at any depth below the root group, named
        // either directly or by the tile they stand on. Tiles without a unit are left out.
        var info = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.Info);
        // Some tiles protect the units on them.
        foreach (var spared in Utils.Stream.Info.GetUnitList(info, TagKey.Damage_Safe_Target_Unit_Id)
            .Concat(Utils.Stream.Info.GetTileList(info, TagKey.Damage_Safe_Target_Tile_Id).Where(tile => tile.HasUnitId()).Select(tile => tile.GetUnit(Views))))
            this.ShowAt(spared, "ward", Element.Plasma, 0.8f);
        // The wards are shown before the wave starts, and the push waits until it is over.
        yield return Wave(Caster);
        Push();
    }
}

[Shows(ActiveAbilityType.TheWrathOfUlveshUnleashed)]
public sealed class TheWrathOfUlveshUnleashedVisuals : PreparingVisuals;
