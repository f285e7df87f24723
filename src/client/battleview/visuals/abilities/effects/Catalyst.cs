/*
 * Gives certain guild boss units their own aura when they receive a Catalyst effect. The choice is
 * made by unit id just before the base method runs, by overwriting Effect.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.Catalyst_ExtraArmor_Effect, EffectType.Catalyst_ExtraBlockDamage_Effect, EffectType.Catalyst_ExtraBlockChance_Effect)]
public sealed class CatalystEffectVisuals : DefaultUnitEffectVisuals
{
    public SceneObject Effect1Leviathan = null!, Effect2Kronos = null!, Effect3Gorgon = null!;

    /// <summary>
    /// All three fields get the same aura, so the units differ here in field but not in look.
    /// </summary>
    internal override void SetArt(Element element) => Effect1Leviathan = Effect2Kronos = Effect3Gorgon = AbilityArt.LastingEffect("aura", element, 0.7f);

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (TargetUnit == null) yield break;
        // An id not listed keeps the Effect already set.
        Effect = TargetUnit.UnitId switch
        {
            "GuildBoss1Npc1VharrSkitterlingLeviathan" => Effect1Leviathan,
            "GuildBoss1Npc2VharrSkitterlingKronos" => Effect2Kronos,
            "GuildBoss1Npc3VharrSkitterlingGorgon" => Effect3Gorgon,
            _ => Effect,
        };
        yield return base.ReceiveEffectInternal();
    }
}
