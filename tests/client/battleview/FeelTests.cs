/*
 * Checks what makes a battle readable and weighty: damage numbers, short holds of the clock, the
 * camera that leans in, and the state shown for an effect. The first three step a world by hand
 * and compare what stands there after a known number of frames. The last is a plain table from
 * effect to state.
 */
using Art;
using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public sealed class FeelTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>Each blow of a volley has its own, which stays long enough to be read, though later ones follow at once.</summary>
    [Fact]
    public void NumbersOverOneUnitNeverCoverEachOther()
    {
        // A number must be readable for this many frames. One told in frame 8 is required up to
        // frame 27 and may be gone from frame 28 on.
        const int LeastFrames = 20;
        var manager = FlyoutManager.Create();
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        (camera.Orthographic, camera.Size) = (true, 20);
        manager.SetupBattle(camera);
        Dictionary<string, int> told = [];
        for (var frame = 0; frame < 60; frame++)
        {
            // Three blows fall in one frame, then single ones, two of them in neighbouring frames.
            // The amounts run from 10 to 16, so a text belongs to one blow only.
            for (var i = frame switch { 0 => 3, 8 or 20 or 30 or 31 => 1, _ => 0 }; i > 0; i--)
            {
                var amount = 10 + told.Count;
                told.Add($"-{amount}", frame);
                manager.ShowHpAndArmorAndShieldChange(amount, 0, 0, default, false, false, false, null);
            }
            _world.Step(1 / 60f);
            var numbers = manager.GetInChildren<DamageHud>();
            // Older numbers may still be there, as only the young ones have to be among those
            // shown.
            Assert.Subset(numbers.Select(it => it.HealthText.Text).ToHashSet(), told.Where(it => frame - it.Value < LeastFrames).Select(it => it.Key).ToHashSet());
            // Two numbers may share up to a twentieth of the area of either.
            Assert.All(numbers, it => Assert.DoesNotContain(numbers, other => other != it && UnitRoom.Common(it.OnScreen, other.OnScreen) > it.OnScreen.Width * it.OnScreen.Height / 20));
        }
    }

    [Fact]
    public void ABlowHoldsTheGameForItsOwnTimeOnly()
    {
        Clock.Hold(0.1f);
        _world.Step(1 / 10f);
        var held = Clock.Delta;
        _world.Step(1 / 10f);
        Assert.InRange(held, 0.001f, 0.02f);
        Assert.Equal(0.1f, Clock.Delta, 0.0001f);
        // Twice as fast, half as long
        Clock.Scale = 2;
        // At double speed the hold takes 0.05 of the 0.1 seconds. The other 0.05 count twice and
        // give 0.1, and the held part adds only a little.
        Clock.Hold(0.1f);
        _world.Step(1 / 10f);
        Assert.InRange(Clock.Delta, 0.1f, 0.12f);
    }

    [Fact]
    public void ACameraThatLeansInComesBack()
    {
        var rig = new SceneObject("Camera");
        var (proxy, camera) = (rig.Add<CameraProxy>(), rig.Add<CameraTimelines>());
        (rig.Transform.LocalPosition, rig.Transform.LocalAngles) = (new(0, 50, -30), new(56, 0, 0));
        var rest = rig.Transform.LocalPosition;
        camera.LeanTo(new(8, 0, 8), 0.1f, 0.3f);
        // Nine frames are 0.3 seconds, when the camera is still away from its rest. A further
        // second brings it back exactly, with a lean of 1.
        for (var i = 0; i < 9; i++) _world.Step(1 / 30f);
        Assert.True(proxy.Lean < 0.95f && rig.Transform.LocalPosition.X > 0.5f);
        for (var i = 0; i < 30; i++) _world.Step(1 / 30f);
        Assert.Equal((1, rest), (proxy.Lean, rig.Transform.LocalPosition));
    }

    /// <summary>
    /// Different effects may share a state, as Pinned and PinDown_BlockMovement do. The last row
    /// has none, and StateOf answers null for it.
    /// </summary>
    [Theory]
    [InlineData(EffectType.Stunned, State.Stunned)]
    [InlineData(EffectType.Fire, State.Burning)]
    [InlineData(EffectType.Contaminated, State.Poisoned)]
    [InlineData(EffectType.ArcaneShield, State.Shielded)]
    [InlineData(EffectType.Concealed, State.Hidden)]
    [InlineData(EffectType.Pinned, State.Bound)]
    [InlineData(EffectType.BeaconOfRage_ExtraDamage, State.Raging)]
    [InlineData(EffectType.Doom_extraDmg, State.Cursed)]
    [InlineData(EffectType.FoulInfusion_ExtraHits, State.Stronger)]
    [InlineData(EffectType.PinDown_BlockMovement, State.Bound)]
    [InlineData(EffectType.FightingRetreatHitReduction, State.Weaker)]
    [InlineData(EffectType.NeedsMorePokka_PendingAttack, null)]
    public void EffectsAreShownAsWhatTheyDo(EffectType effect, State? state) => Assert.Equal(state, UnitStates.StateOf(effect));
}
