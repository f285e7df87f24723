/*
 * Adds a material to the skinned renderers of a unit and a shadow object at its base, and takes
 * the materials off again at the end. PutOn notes in _lit which renderer got which material, and
 * TakeOff filters out exactly those, so that materials added by other effects in the meantime
 * stay.
 */
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The double of a unit is covered in violet light and smoke for as long as it lives.</summary>
[Shows(EffectType.Clone, EffectType.Clone_Child)]
public sealed class TreasonOfZavrith_CloneChild_EffectVisuals : WearingEffectVisuals
{
    private readonly List<(Renderer Body, Material Light)> _lit = [];

    protected override SceneObject? PutOn(UnitView? unit)
    {
        foreach (var body in unit!.PooledView.SkinnedMeshRenderers)
            if (body.SharedMaterial != null) _lit.Add((body, Utils.Effects.AddNewMaterialToRenderer(body, Materials.Spirit(Element))));
        return Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("shadow", Element, 0.7f), unit, UnitViewPivotPoint.Base);
    }

    protected override void TakeOff()
    {
        base.TakeOff();
        foreach (var (body, light) in _lit)
            if (body != null) body.SharedMaterials = [.. body.SharedMaterials.Where(material => material != light)];
        _lit.Clear();
    }
}
