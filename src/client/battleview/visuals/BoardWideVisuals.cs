/*
 * Plays abilities that concern the board rather than one acting unit, so each of them accepts a
 * missing caster. SetArt has to fill the art fields before ExecuteInternal runs, which reads its
 * steps or groups from the messages and ends early without those it depends on. Where a routine
 * executes messages itself, the order of its yields decides when the board changes.
 * SurvivalPickUnitVisuals leaves the fall to OrbitDrop, which hands its settings to a shared
 * animation, while TreasureBeachBattleWave counts its landings to know when it may end.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Changes units to the rarity that the battle allows, with a light around them.</summary>
public sealed class RarityCapTransformationVisuals : AActiveAbilityVisualsBase
{
    /// <summary>The effects and the colours, indexed by rarity.</summary>
    public SceneObject[] Effect = [];

    /// <summary>How much of the light at the edge of a body is taken away: it comes quickly and goes slowly.</summary>
    public Curve FresnelAnim = new((0, 1), (0.2f, 0), (1, 1));
    public float Duration = 1.5f, Power = 0.9f, Scale = 2;
    public Color[] RarityColors = [Color.Rgb(0x9AA4B2), Color.Rgb(0x57C46A), Color.Rgb(0x4FA3F7), Color.Rgb(0xB46BF2), Color.Rgb(0xF7C948)];

    private static readonly int _use = Shader.Id("_Use_Fresnel"), _invert = Shader.Id("_FresnelInvert"), _bias = Shader.Id("_FresnelBias"),
        _powerId = Shader.Id("_FresnelPower"), _scaleId = Shader.Id("_FresnelScale"), _colorId = Shader.Id("_FresnelColor");

    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleNullCasterUnit);

    /// <summary>
    /// Makes one entry per colour, so that the same rarity index fits both arrays. The entries are
    /// made with the same arguments; the difference between rarities comes from the light in
    /// ColorAnim.
    /// </summary>
    internal override void SetArt(Element element) => Effect = [.. RarityColors.Select(_ => AbilityArt.Effect("burst", element))];

    protected override IEnumerator ExecuteInternal()
    {
        var steps = GetStepMessages(StepType.ChangeUnitConfig);
        if (steps.Count == 0) yield break;
        // The rarity of the first step is used for all units, so the steps are expected to agree.
        var rarity = Utils.Stream.Info.GetInt(steps[0], TagKey.Rarity);
        foreach (var step in steps)
        {
            if (Utils.Board.Units.Get(step.EntityId) is not { } unit || unit.IsDead()) continue;
            // A rarity outside the array gives null here instead of an exception, and ColorAnim
            // looks up its colour in the same way.
            Utils.Effects.Instantiate.InstantiateEffectAt(Effect.ElementAtOrDefault(rarity), unit, UnitViewPivotPoint.Base);
            Utils.Flow.Wait.StartManagedCoroutine(ColorAnim(unit, rarity));
        }
        // The light routines run side by side and last as long as this wait, so the ability takes
        // about 1.5 seconds however many units change.
        yield return Utils.Flow.Wait.WaitForSeconds(Duration);
    }

    /// <summary>Only values of the renderers are changed. Removing them restores those of the material.</summary>
    private IEnumerator ColorAnim(UnitView unit, int rarity)
    {
        // Renderers whose material lacks the _Use_Fresnel property are left out. The list is fixed
        // here, so the removal at the end goes through the same renderers that were changed.
        var renderers = unit.SkinnedMeshRenderers.FindAll(renderer => renderer != null && renderer.ActiveAndEnabled && renderer.SharedMaterial?.Has(_use) == true);
        foreach (var renderer in renderers)
        {
            (renderer.Block[_use], renderer.Block[_invert], renderer.Block[_bias]) = (1, 1, 1f);
            (renderer.Block[_powerId], renderer.Block[_scaleId], renderer.Block[_colorId]) = (Power, Scale, RarityColors.ElementAtOrDefault(rarity));
        }
        // With the default values the curve reaches 0 after 0.3 seconds (0.3 / 1.5 = 0.2) and is
        // back at 1 after 1.5. A pause adds no time, so the light holds still. If the unit is
        // disposed, the loop ends early and the values are still removed below.
        for (float time = 0; time < Duration && !unit.IsDisposed;)
        {
            time += BattleTime.DeltaTime;
            foreach (var renderer in renderers)
            {
                // A renderer can be destroyed between two frames, so the check is repeated in each
                // one.
                if (renderer != null) renderer.Block[_bias] = FresnelAnim.At(time / Duration);
            }
            yield return null;
        }
        foreach (var renderer in renderers)
        {
            if (renderer == null) continue;
            foreach (var id in new[] { _use, _invert, _bias, _powerId, _scaleId, _colorId }) renderer.Block.Remove(id);
        }
    }
}

/// <summary>The settings for units that fall from the sky, with their effects and sounds. Times are in seconds.</summary>
/// <param name="sound">Heard when the fall begins and when it ends.</param>
public sealed class OrbitDrop(Element element, SoundEvent sound)
{
    public SoundEvent FallSound = sound, ImpactSound = sound;
    public SceneObject ShadowTemplate = AbilityArt.Effect("shadow", element), TouchdownVFX = AbilityArt.Effect("burst", element), DamageVFX = AbilityArt.Effect("burst", element);
    /// <summary>
    /// Halfway along its input DropCurve has reached just 0.22, so the other 0.78 comes in the
    /// second half, as in a fall that gains speed.
    /// </summary>
    public Curve DropCurve = new((0, 0), (0.5f, 0.22f), (1, 1)), ConstraintWeightCurveChest = Curve.Linear(0, 1);
    public float ExtraStartDistance = 60, ExtraEndDistance = 60, ShadowDuration = 1, DropDuration = 0.8f, DropHeight = 10, MaxScale = 3, DropWait = 0.45f,
        TimelineWait = 0.65f, TouchdownWait = 0.15f, TouchDownDuration = 1, StartingRotationChest = 30, shakeStrength = 0.7f;

    /// <summary>Plays the fall, and ends when the unit has landed.</summary>
    public IEnumerator Play(AbilityVisualsUtils utils, GroupMessage addUnit, Action<UnitView> returnValueCallback) => utils.Actions.Animate.DropFromOrbitWithEverything(
        addUnit, ShadowTemplate, ShadowDuration, DropWait, DropDuration, TouchDownDuration, TimelineWait, TouchdownWait, DropCurve, StartingRotationChest,
        ConstraintWeightCurveChest, TouchdownVFX, returnValueCallback, ExtraStartDistance, ExtraEndDistance, DropHeight, MaxScale, shakeStrength, FallSound, ImpactSound);
}

/// <summary>Lets a chosen unit fall onto the board, where another one may have to move aside.</summary>
public sealed class SurvivalPickUnitVisuals : AActiveAbilityVisualsBase
{
    public OrbitDrop Drop = null!;

    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleNullCasterUnit);

    internal override void SetArt(Element element) => Drop = new(element, AbilityArt.Sound("impact"));

    protected override IEnumerator ExecuteInternal()
    {
        // Either message can be missing: there is a kill step if a unit has to give way, and
        // without an added unit nothing falls.
        var (addUnit, kill) = (GetGroupMessage(GroupType.AddUnit), GetStepMessage(StepType.DirectlyKillUnit));
        if (kill != null && Utils.Board.Units.Get(kill.EntityId) != null)
            yield return Utils.Flow.Execute.ExecuteAndWaitAbilityBeforeMessage(MainGroup, kill.EntityId, kill);
        if (addUnit == null) yield break;
        UnitView? unit = null;
        // The callback hands over the new unit while the fall plays. The variable stays null if it
        // is never called, hence the check before the damage effect.
        yield return Drop.Play(Utils, addUnit, dropped => unit = dropped);
        if (kill != null)
        {
            // The kill step is held back until the fall has ended, so the old unit doesn't vanish
            // before the new one has landed.
            Utils.Flow.Execute.ExecuteMessage(kill);
            if (!unit!.IsNullOrDisposed()) Utils.Effects.Instantiate.InstantiateEffectAt(Drop.DamageVFX, unit, UnitViewPivotPoint.Base);
        }
        yield return Utils.Flow.Wait.WaitForManagedCoroutines();
    }
}

/// <summary>Shows a new wave of enemies, who arrive by rocket from right to left.</summary>
public sealed class TreasureBeachBattleWave : AActiveAbilityVisualsBase
{
    public SceneObject RocketEffect = null!, ValkyrieShipShadowEffect = null!;
    public float RocketStaggerDelay = 0.2f, TimeBetweenRocketAndImpact = 0.5f, ShipFlyInDelay = 1;
    public bool TriggerCameraShake;
    /// <summary>
    /// The number of Land routines that have begun and not yet ended; ExecuteInternal waits until
    /// it is back at 0.
    /// </summary>
    private int _flyingRockets;

    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleNullCasterUnit);

    internal override void SetArt(Element element) => (RocketEffect, ValkyrieShipShadowEffect) = (AbilityArt.Effect("burst", element), AbilityArt.Effect("shadow", element));

    protected override IEnumerator ExecuteInternal()
    {
        var spawns = RootGroup.GetGroupMessages(GroupType.AddUnit);
        if (spawns.Count == 0) yield break;
        // The ship flies past alongside the rockets and isn't part of their count.
        Utils.Flow.Wait.StartManagedCoroutine(FlyPast());
        _flyingRockets = 0;
        // The highest column comes first, and a spawn without a tile counts as column 0. Columns
        // 2, 5 and 3 are thus served as 5, 3, 2.
        foreach (var spawn in spawns.OrderByDescending(spawn => Utils.Board.Tiles.GetSpawnTile(spawn)?.LogicalPosition.Column ?? 0))
        {
            // Landings overlap, as this doesn't wait for them: with the default delays the third
            // rocket starts after about 0.4 seconds, before the first spawn is executed at about
            // 0.5.
            Run(Land(spawn));
            yield return Utils.Flow.Wait.WaitForSeconds(RocketStaggerDelay);
        }
        while (_flyingRockets > 0) yield return null;
    }

    private IEnumerator FlyPast()
    {
        yield return Utils.Flow.Wait.WaitForSeconds(ShipFlyInDelay);
        if (TriggerCameraShake) Utils.Effects.Camera.PlayCriticalAttackCameraShake();
        Utils.Effects.Instantiate.InstantiateEffectAt(ValkyrieShipShadowEffect, default(Vector3));
    }

    private IEnumerator Land(GroupMessage spawn)
    {
        _flyingRockets++;
        try
        {
            // Without a tile there is no rocket, but the spawn is still executed below, so the
            // unit isn't lost.
            if (Utils.Board.Tiles.GetSpawnTile(spawn) is { } tile) Utils.Effects.Instantiate.InstantiateEffectAt(RocketEffect, tile.Position);
            yield return Utils.Flow.Wait.WaitForSeconds(TimeBetweenRocketAndImpact);
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(spawn);
        }
        finally
        {
            // Lowered in the finally block, so that a spawn that throws can't keep ExecuteInternal
            // waiting forever.
            _flyingRockets--;
        }
    }
}
