/*
 * Shows many small components, each on an arrow of its own, in a loop that starts again after a
 * few seconds. Each entry pairs a component's name with a function that makes a place; the place
 * carries a Refill, which on its first frame, and again whenever its time is up, stops the old
 * timers, removes the old children and runs the entry's setup. On, Carried and State are the three
 * ways to write an entry, and they differ in what stands around the component. Setup runs before
 * the component is awake, so what has to happen afterwards goes through Later, whose timers run on
 * the Refill. Props should be put under the place, because only its children are cleared.
 */
using Art;
using Engine;

namespace KalnClient;

/// <summary>Shows the small components for effects and models: each works on an arrow, and starts again at its end.</summary>
internal sealed class EffectPartsPage : ModelPage
{
    public override string Name => "components";
    public override int Order => 58;
    protected override Vector2 Cell => new(5.4f, 5.4f);
    protected override int Columns => 4;

    /// <summary>
    /// The list is built once for the page, but the setup functions run at each refill. What they
    /// make is therefore new each round, whereas a behaviour handed to State is made with the list
    /// and used again in all rounds.
    /// </summary>
    protected override IReadOnlyList<(string Name, Func<SceneObject> Make)> Models { get; } =
    [
        // These components fade
        On<FadeControl>((it, place) => (it.TargetMeshAlphaAnimation, it.FadeOutOnStart, it.FadeOnStartTime) = (Faded(place), true, 2)),
        On<FadeObjectWithMeshAlphaAnimation>((it, place) =>
        {
            (it.MeshAlphaAnimation, it.FadeTime) = (Faded(place), 1.5f);
            // This call comes while the object is still switched off, because On wakes it only
            // after the setup.
            it.FadeIn();
        }),
        On<FadeObject>((it, place) =>
        {
            (it.FadeInTimeline, it.FadeOutTimeline, it.SafetyDelayBeforeFadeIn) = (Blinks(place, 0.4), Blinks(place, 0.2), 0.5f);
            // The short wait lets the component wake first. The numbers leave room for the whole
            // show: 0.1 + 0.5 delay + a timeline of 1.6 ends at 2.2, before the fade out at 2.4,
            // whose timeline of 0.8 ends before the refill at 4.
            Later(it, 0.1f, it.FadeIn);
            Later(it, 2.4f, () => it.FadeOut(() => it.SceneObject.SetActive(false)));
        }),
        On<TeleportEffectFadeControl>((it, place) =>
        {
            // Two arrows take part: the one from Faded is the main figure, and the component's own
            // renderer plays the part of an additional one.
            it.Init(Faded(place), [it.Get<MeshRenderer>()!]);
            it.HideAdditionalRenderers(true);
            // The fade is run on the component itself, so it can begin only when that is awake;
            // hence the timer. Out at 0.1, in at 1.5, and the additional renderer comes back at 3.
            Later(it, 0.1f, () => it.Run(it.WaitForFadeOut(1)));
            Later(it, 1.5f, () => it.Run(it.WaitForFadeIn(1)));
            Later(it, 3, () => it.HideAdditionalRenderers(false));
        }),
        On<DeactivateAfterTime>((it, _) => it.Delay = 2), On<RenderDelay>((it, _) => it.startDelay = 1.5f),
        On<MeshFlipbook>((it, _) =>
        {
            it.loop = true;
            // Makes six child arrows to serve as the pictures of the flipbook, turned by 0, 60 and
            // so on up to 300 degrees, so that one can be told from the next.
            for (var i = 0; i < 6; i++) Beside(it.SceneObject, new(0, 0.8f, 0)).LocalAngles = new(0, i * 60, 0);
        }),
        On<TransparencyToBoneAnim>((it, place) =>
        {
            (it.TransformObject, it.Axis) = (new("Bone"), TransparencyToBoneAnim.MapAlphaAxisDirection.Y);
            // The bone goes under the place and not under the arrow. There it moves by itself and
            // is still cleared at the refill.
            it.TransformObject.Transform.SetParent(place.Transform, false);
            it.TransformObject.Add<WaveDisplacement>().WaveHeight = 0.01f;
            it.Get<MeshRenderer>()!.SharedMaterial = Materials.Mark;
        }),
        On<UnparentGameObject>((it, place) => (it.ObjectToUnParent, it.PropagateEnabling) = (Beside(place, new(1, 0.5f, 0)).SceneObject, true)),
        // These components change light, colour and words
        On<LightFade>((it, _) => it.fadeDuration = Lit(it, Palette.Gold, 3)), On<LightFlicker>((it, _) => it.frequency = Lit(it, Palette.Of(Element.Fire), 4)),
        On<AnimateUIAdditiveColorShader>((it, _) =>
        {
            // A new material with the same shader, so that the colour set by the component does
            // not reach the shared Materials.Unit. Other entries below do this for the same
            // reason.
            it.Get<MeshRenderer>()!.SharedMaterial = new(Materials.Unit.Shader);
            (it.ObjectWithMaterial, it.color) = (it.SceneObject, Palette.Violet);
        }),
        On<LightFlashAnim>((it, _) => it.seconds = Lit(it, Palette.Violet, 1.5f)),
        On<SyncLightRangeToScale>((it, _) => it.lightRange = Lit(it, Palette.Gold, 3)),
        On<LightPulse>((it, _) => it.frequency = Lit(it, Palette.Cyan, 3)),
        // All other components are shown in the same light.
        On<LightControl>((it, _) =>
        {
            it.Transform.LocalAngles = new(15, 70, 0);
            // Switches the component off while its entry still has five of its six seconds left,
            // so that there is time to see what follows.
            Later(it, 1, () => it.Enabled = false);
        }, 6),
        On<RandomColor>((it, place) => (Pictured(it).Sprite, it.colors) = (ThingArt.Get("block"), [Palette.Gold, Palette.Cyan, Palette.Violet])),
        On<ScrollTexture>((it, _) => Pictured(it).Sprite = ThingArt.Get("coins")),
        On<TextMeshShadow>((it, place) => (it.text, it.SceneObject.Add<TextMesh>().Color, it.offset, it.Get<MeshRenderer>()!.Enabled) = (Said(place, "Kaln"), Palette.Violet, new(0.12f, -0.12f, 0.1f), false)),
        On<TextMeshShadowOutline>((it, _) => (it.Get<MeshRenderer>()!.Enabled, it.SceneObject.Add<TextMesh>().Text, it.outlineWidth, it.shadowDistance) = (false, "Kaln", 0.4f, new(1, -1, 0))),
        On<TextMeshAnimateAlpha>((it, place) => (it.textMesh, it.color) = (Said(place, "Kaln"), Palette.Gold.WithAlpha(0.5f))),
        On<PortalConfig>((it, place) =>
        {
            (it.Halo, it.Portal, it.HaloColor, it.PortalLightColor) = (Beside(place, new(-1, 1, 0)).Get<MeshRenderer>(), Beside(place, new(1, 1, 0)).Get<MeshRenderer>(), Palette.Violet, Palette.Gold);
            // Each part gets a material of its own; with a common one, halo and portal could not
            // have different colours.
            foreach (var part in (Renderer[])[it.Halo!, it.Portal!]) part.SharedMaterial = new(Materials.Unit.Shader);
            // The material is looked up when the timer fires, not during setup, so the tween works
            // on whatever the portal has by then.
            Later(it, 1.5f, () => it.Portal!.SharedMaterial!.colorTo(1.5f, Palette.Cyan, "_Color").OnBattleTime());
        }),
        // These components change materials
        On<ShaderPropertySetter>((it, _) =>
        {
            (it.Mode, it.renderer, it.PropertyType) = (ShaderPropertySetter.ModeEnum.Mesh, it.Get<MeshRenderer>(), ShaderPropertySetter.PropertyTypeEnum.Color);
            (it.colorGradient, it.Duration, it.DelayBetweenCycles) = (new((0, Palette.Gold), (0.5f, Palette.Violet), (1, Palette.Cyan)), 1.2f, 0.4f);
        }),
        On<DriveShaderProperty>((it, place) =>
        {
            // Two arrows are driven together, to show that one property reaches all objects in the
            // list.
            it.GameObjects.AddRange([it.SceneObject, Beside(place, new(1.4f, 0.6f, 0)).SceneObject]);
            var driven = it.SceneObject.Add<DrivenShaderProperty>().Property;
            // The tween changes only the property's value; handing it on to the arrows is left to
            // the component. Its 3 seconds end before the refill at 4.
            Tween.To(place, () => driven.colorValue, color => driven.colorValue = color, Palette.Of(Element.Fire), 3);
        }),
        On<FxShaderSetRarityColor>((it, _) =>
        {
            it.Get<MeshRenderer>()!.SharedMaterial = new(Materials.Unit.Shader);
            it.FxRenderers.Add(it.Get<MeshRenderer>()!);
            // The rarity's number sets its turn: number 2 comes at 1.4 seconds. Numbers up to 5
            // fit into the entry's four seconds, as 5 gives 3.5. The foreach variable is new in
            // each round, so each action keeps its own rarity.
            foreach (var rarity in Enum.GetValues<KalnBattle.Rarity>()) Later(it, (int)rarity * 0.7f, () =>
            {
                it.UnitRarity = rarity;
                it.SetRarityColor();
            });
        }),
        On<SwitchMaterial>((it, place) =>
        {
            // Skinned has to come before the component wakes, so that there is a skinned renderer
            // whose material can be changed.
            Skinned(it);
            it.MaterialToSwitchTo = Materials.Spirit(Element.Plasma);
            Later(it, 2, () => it.Enabled = false);
        }),
        On<SwapMaterial>((it, _) =>
        {
            Skinned(it);
            it.newMaterial = Materials.Spirit(Element.Fire);
            Later(it, 1.5f, () => it.swapMaterial = true);
        }),
        On<MakeMaterialInstance>((it, place) =>
        {
            // The colour of only one of the two arrows changes.
            it.objectRenderers.Add(it.Get<MeshRenderer>()!);
            (it.Get<MeshRenderer>()!.SharedMaterial, Beside(place, new(1.4f, 0.6f, 0)).Get<MeshRenderer>()!.SharedMaterial) = (Materials.Mark, Materials.Mark);
            // Both arrows begin with Materials.Mark itself. The tween changes the material that
            // the first arrow holds after one second; if that were still the shared one, the
            // second arrow would change colour too.
            Later(it, 1, () => it.Get<MeshRenderer>()!.SharedMaterial!.colorTo(1.5f, Palette.Cyan, "_Color"));
        }),
        On<BatchStaticProps>((it, place) => it.staticBatchedProps = Several(place)),
        On<WriteMeshValues>((it, _) => (it.Get<MeshRenderer>()!.SharedMaterial, it.mesh, it.write_uv1_x, it.uv1_x) = (Materials.Mark, it.Get<MeshFilter>()!.Mesh, true, 0.6f)),
        // These components change places
        On<InheritScale>((it, place) =>
        {
            // This arrow shrinks to 0.4 and is the one whose scale is to be inherited, so both
            // should be seen to shrink.
            var other = Beside(place, new(1.4f, 0.4f, 0));
            (it.parentScaleTransform, other.SceneObject.Add<ScaleOverTime>().scaleTo) = (other, new(0.4f));
        }),
        On<SnapToGround>((it, place) =>
        {
            // Gives the ray a floor to hit. The call waits a second, so that the arrow is first
            // seen in the air at height 1.
            place.Add<BoxCollider>().Size = new(3, 0.2f, 3);
            Later(it, 1, it.rayCast);
        }),
        Carried<FaceHexContentForward>(), Carried<LockRotation>(it => it.rotations = new(0, 90, 0)), Carried<LockShadowTransform>(), Carried<LockLocalPosition>(it => it.LocalPosition = new(0, 0.6f, 0)),
        Carried<OffsetAnimationHeight>(it => it.HeightOffset = 0.01f),
        On<LockLocalRotation>((it, _) =>
        {
            (it.LocalRotations, it.SceneObject.Add<RotateObject>().localRotationSpeedY) = (new(0, 0, 45), 90);
            // Lock and unlock are 1.5 seconds apart, while RotateObject keeps turning the arrow.
            // Its movement shows when the lock holds and when it lets go.
            Later(it, 1, it.SmoothLock);
            Later(it, 2.5f, it.SmoothUnlock);
        }),
        On<RandomMultiTransform>((it, _) =>
        {
            it.TargetTransforms.Add(it.Transform);
            // Each pose is put on the arrow itself before it is added as a config, so the order in
            // the loop matters. Afterwards the arrow stands at 180 degrees, the last pose.
            foreach (var turn in (float[])[0, 90, 180])
            {
                it.Transform.LocalAngles = new(0, turn, 0);
                it.AddConfigWithTransforms();
            }
            // One step forward and one step back, a second apart, show both directions of the
            // choice.
            Later(it, 1, it.SetNextId);
            Later(it, 2, it.SetPreviousId);
        }),
        On<MirrorObject>((it, place) =>
        {
            // One arrow stands in for the mirror and another, 1.2 to its left, for the object
            // before it. The second one turns, so that there is movement to reflect.
            var (plane, other) = (Beside(place, new(0, 1, 0)), Beside(place, new(-1.2f, 1, 0)));
            (plane.LocalAngles, plane.LocalScale) = (new(0, 0, -90), new(0.3f));
            (it.mirrorPlane, it.objectInFrontOfMirror, other.SceneObject.Add<RotateObject>().localRotationSpeedY) = (plane.Get<MeshRenderer>(), other, 90);
        }),
        // The object has the name of its component. It keeps its distance from the camera, and is high up so that the floor does not hide it.
        On<MoveToObjectByName>((it, _) => (it.objectName, it.optionalLocalCamera, it.Transform.LocalPosition) = (nameof(MoveToObjectByName), Camera.Main, new(0, 9, 0))),
        On<BossPlatformViewDefinition>((it, place) =>
        {
            // Six markers at the same spot, one for each side of a hexagon, 60 degrees apart:
            // marker 2 points to 120.
            it.MarkerPerDirection = [.. Enumerable.Range(0, 6).Select(i =>
            {
                var marker = Beside(place, new(0, 0.2f, 0));
                marker.LocalAngles = new(0, i * 60, 0);
                return marker.SceneObject;
            })];
            for (var i = 0; i < 6; i++)
            {
                // A for loop has one variable for all its rounds. Without this copy each action
                // would see its last value, 6, when the timers fire.
                var direction = i;
                Later(it, i * 0.6f, () => it.ShowDirection(direction));
            }
        }),
        On<ActivateDeactivateWithConfig>((it, place) =>
        {
            var several = Several(place);
            // Builds one group for each of the three arrows: it switches that arrow on and the
            // other two off, so a group leaves just one in sight.
            it.ShowHideConfigList.AddRange(several.Select(shown => new ShowHideGroup { GameObjectsToActivate = [shown], GameObjectsToDeactivate = [.. several.Where(other => other != shown)] }));
            for (var i = 1; i < 4; i++)
            {
                var group = i;
                Later(it, i, () => it.ShowHideGameObjects(group));
            }
        }),
        On<DeactivateOnStart>((it, place) => it.GameObjectsToDeactivate.Add(Several(place)[0])),
        On<SetGameObjectInactive>((it, _) =>
        {
            Later(it, 1, () => it.SetInactive(true));
            Later(it, 2, () => it.SetInactive(false));
        }),
        On<ScaleSummonBlockStreaks>((it, place) =>
        {
            it.Streaks.AddRange(Several(place).Select(streak => streak.Transform));
            // The component has no clock of its own here; the tween moves its share to 1 in three
            // seconds.
            Tween.To(it, () => it.PercentComplete, share => it.PercentComplete = share, 1f, 3);
        }),
        // These components choose at random
        On<ShowVariation>((it, _) => Several(it.SceneObject)), On<EnableRandomPosition>((it, place) => (it.targetObject, it.GameObjectPositionList) = (it.Transform, Several(place))),
        On<ToggleObject>((it, place) =>
        {
            it.ObjectsToToggle = Several(place);
            // No copy of i is needed, as it is used only for the delay, which is worked out at
            // once: 0.9, 1.8 and 2.7 seconds.
            for (var i = 1; i < 4; i++) Later(it, i * 0.9f, it.Toggle);
        }),
        // These components make copies
        On<InstantiatePrefab>((it, place) => (it.Prefab, it.ParentUnderSpawnTransform, it.SpawnTransform) = (AbilityArt.Effect("burst", Element.Fire, 1, 2), true, place.Transform)),
        On<SpawnParticles>((it, place) =>
        {
            // Without an object to sit on, Sparks makes a system that is switched off, which suits
            // a pattern that is only to be copied.
            it.ParticleSystemPrefab = Sparks();
            Later(it, 1, () => it.SpawnFromMesh(it.Get<MeshRenderer>()!));
        }),
        On<BirdLauncher>((it, _) =>
        {
            (it.initial_bird, it.bird_life) = (SceneryPartsPage.Arrow(), 2);
            // The first bird is only the pattern for the copies, so it is kept out of sight. The
            // entry runs for 14 seconds, which leaves room for several birds that live 2 seconds
            // each.
            it.initial_bird.SetActive(false);
            it.bird_particle_systems.Add(Sparks(it.SceneObject));
        }, 14),
        On<ProjectileTester>((it, place) => (it.StartPosition, it.EndPosition, it.ProjectilePrefab) =
            (Beside(place, new(-2, 0.6f, 0)), Beside(place, new(2, 0.6f, 0)), AbilityArt.Projectile(Element.Fire, isHeavy: true).ProjectilePrefab)),
        // These components change particles
        On<ParticleHeightLifetime>((it, _) => (Sparks(it.SceneObject).Gravity, it.killHeight) = (2, 0.4f)), On<ParticleTextureSheet>((it, _) => (Sparks(it.SceneObject).Loop, it.frameProperty) = (true, 3)),
        On<ParticleAttractorBySpeedExp>((it, place) => (it.Particles, it.Speed) = (Sparks(Beside(place, new(-1.6f, 0.4f, 0)).SceneObject), 8)),
        On<ColorParticleSystems>((it, _) => (it.ParticleSystems, it.PrimaryColor, it.SecondaryColor) = ([Sparks(it.SceneObject)], Palette.Cyan, Palette.Violet)),
        On<ParticleEmissionControl>((it, _) =>
        {
            // The sparks are set to loop, so starting at 1 and stopping at 3 are clearly seen
            // within the five seconds.
            it._particleSystems = [Sparks(it.SceneObject)];
            Later(it, 1, it.StartEmitting);
            Later(it, 3, it.StopEmitting);
        }, 5),
        On<ControlParticleLoop>((it, _) => (it.ParticleSystem, it.SecondsToRunLoop, it.SecondsToPauseLoop) = (Sparks(it.SceneObject), new(1, 2), new(1, 2)), 9),
        On<RandomizeTimelineParticleSeed>((it, place) =>
        {
            var (player, sparks) = (Blinks(place, 0.5), Sparks(it.SceneObject));
            // The clip covers the first second of a timeline that lasts 2, as Blinks makes it four
            // times as long as the 0.5 it is given.
            ControlTrack track = new() { Clips = { new() { End = 1 } } };
            player.Timeline!.Tracks.Add(track);
            player.SetBinding(track, sparks);
            it.Timelines.Add(player);
            // Playing waits half a second, so that the component is awake and has had its turn at
            // the timeline before it starts.
            Later(it, 0.5f, player.Play);
        }),
        On<PSRandomRate>((it, _) => (it.particleSystem, it.maxRate) = (Sparks(it.SceneObject), 30)),
        On<ScaleTrailWidth>((it, _) =>
        {
            var trail = it.SceneObject.Add<TrailRenderer>();
            (trail.SharedMaterial, trail.Width, it._trailRenderer) = (Materials.Glow, 0.5f, trail);
            // The orbit is needed to draw a trail at all, and the shrinking to 0.3 gives the width
            // something to follow.
            it.SceneObject.Add<Orbit>().Radius = 1.2f;
            it.SceneObject.Add<ScaleOverTime>().scaleTo = new(0.3f);
            // Comes last, after the trail, its width and the field have been set.
            it.Init();
        }),
        // These components play sounds
        On<OnEnableSoundEvent>((it, _) => it.soundEvent = AbilityArt.Sound("whoosh"), 30), On<PlaySoundEffect>((it, _) => it.Sound = new() { play = "meterFinished" }),
        On<GameObjectTriggeredPlaySoundEffect>((it, _) => it.SoundEvent = AbilityArt.Sound("whoosh")),
        On<PlaySoundEffectOnParticleEmit>((it, _) => (it.soundEffect, it.ParticleSystem) = ("meterFinished", Sparks(it.SceneObject))),
        On<ParticleSystemTriggeredPlaySoundEffect>((it, _) => (it.SoundEvent, it.ParticleSystemObjects, it.CoolDown) = (AbilityArt.Sound("whoosh"), [Sparks(it.SceneObject)], 1)),
        On<PlayAnimationSoundEvent>((it, _) =>
        {
            it.PlayAnimationSound = AbilityArt.Sound("whoosh");
            Later(it, 1, it.PlaySoundOnAnimation);
        }),
        On<MetaAnimationSounds>((it, _) =>
        {
            // The name given here and the one in the call below must be the same, or no sound is
            // found.
            it.sounds.Add(new("open", AbilityArt.Sound("whoosh")!));
            Later(it, 1, () => it.PlayMetaSound("open"));
        }),
        // These components play clips
        On<AnimationOffset>((it, _) => (Swaying(it.SceneObject).PlayOnEnable, it.offsetSeconds) = (true, 0.6f)), On<RandomAnimSpeed>((it, _) => Swaying(it.SceneObject)),
        On<RuntimeSkinRandomAnimSpeed>((it, _) => Swaying(it.SceneObject)), On<RandomAnimation>((it, _) => Swaying(it.SceneObject).PlayOnEnable = false),
        On<PlayAnimationSyncedWithGameTime>((it, _) => it.Animations.Add(Swaying(it.SceneObject))),
        On<BattleParallaxAnimation>((it, _) => (it.ParallaxAnimation, it.BackwallAnimationStateName) = (Swaying(it.SceneObject), "Sway")),
        On<PlayRandomIdleAnimation>((it, _) =>
        {
            Acting(it.SceneObject);
            it.Weights = [1, 0, 3];
            // Stands in for the event that an idle clip would send at its end, and so asks for the
            // next choice by the weights.
            Later(it, 1, () => it.HandleGenericAnimationEvent(null, "IdleFinished"));
        }),
        On<SetAnimatorParameters>((it, _) =>
        {
            it.targetAnimator = Acting(it.SceneObject);
            // "Turn" has to match the trigger that Acting declares; the same word also names a
            // state and a clip there.
            Later(it, 1.5f, () => it.SetTrigger("Turn"));
        }),
        On<InstantiatePrefabAnimatorState>((it, _) =>
        {
            (it.Prefab, it.AnimatorParameter) = (AbilityArt.Effect("burst", Element.Plasma, 0.4f), "On");
            // Holds "On" for a tenth of a second. No transition in the graph from Acting depends
            // on "On", so the figure goes on swaying and only the component can answer the change.
            var animator = Acting(it.SceneObject);
            Later(it, 1, () => animator.Set("On", true));
            Later(it, 1.1f, () => animator.Set("On", false));
        }),
        On<SyncUnitTimelineToAnimator>((it, place) => (it.UnitAnimator, it.Timeline, it.State) = (Acting(it.SceneObject), Blinks(place, 0.3), "Turn")),
        State(new HideInState()), State(new RandomAnimationBehaviour { weights = [1, 1] }), State(new RandomAnimationSpeedBehaviour { range = 0.8f }),
        State(new SetAnimatorParameterBehavior { parameterName = "On", boolValue = true }), State(new AnimateTankTracksOnMove()), State(new AnimationStateCallback()),
        State(new DisableAnimatorBehaviour { ForceOptimise = true }),
    ];

    /// <param name="set">Sets up the component before it is awake. It also gets the place on which the arrow stands.</param>
    private static (string, Func<SceneObject>) On<T>(Action<T, SceneObject> set, float seconds = 4) where T : Component => (typeof(T).Name, () => Again(place =>
    {
        // The order here is what the setups rely on: the object is switched off before the
        // component is added, so the component wakes only when its fields are filled. Added to an
        // active object, it could wake with empty fields.
        var it = Beside(place, new(0, 1, 0)).SceneObject;
        it.SetActive(false);
        set(it.Add<T>(), place);
        it.SetActive(true);
    }, seconds));

    /// <summary>Shows a component on a turning object, whose movement it has to undo.</summary>
    private static (string, Func<SceneObject>) Carried<T>(Action<T>? set = null) where T : Component => On<T>((it, place) =>
    {
        // The arrow keeps its local place when it changes its parent, so it now stands at 0.3 + 1
        // = 1.3. The carrier turns by 120 degrees a second, and a component that did nothing would
        // let the arrow turn with it.
        var carrier = Beside(place, new(0, 0.3f, 0));
        carrier.SceneObject.Add<RotateObject>().localRotationSpeedY = 120;
        it.Transform.SetParent(carrier, false);
        set?.Invoke(it);
    });

    /// <summary>Shows a behaviour of the second of two animation states.</summary>
    private static (string, Func<SceneObject>) State(StateBehaviour behaviour) => (behaviour.GetType().Name, () => Again(place =>
    {
        var it = Beside(place, new(0, 1, 0)).SceneObject;
        // The skinned figure is a child of the arrow that carries the animator, so a behaviour can
        // find a renderer below its animator.
        var skin = Beside(it, default).SceneObject.Add<SkinnedMeshRenderer>();
        (skin.Mesh, skin.SharedMaterial) = (it.Get<MeshFilter>()!.SharedMesh, Materials.Unit);
        var animator = Acting(it, behaviour);
        // The animator begins in "Sway", which has no behaviours. The trigger then leads to
        // "Turn", where the behaviour is, so both the time before and the moment of entry can be
        // seen.
        Later(animator, 1.5f, () => animator.Trigger("Turn"));
    }, 4));

    /// <summary>
    /// Returns an empty place at once. The setup runs only in the first frame of the Refill, and so
    /// not at all while the place is switched off.
    /// </summary>
    private static SceneObject Again(Action<SceneObject> fill, float seconds)
    {
        var place = new SceneObject("Place");
        place.Add<Refill>().Start(fill, seconds);
        return place;
    }

    /// <summary>
    /// Makes an arrow as a child of the given object. With false its local values are kept and not
    /// worked out from its place in the world, so the position counts from the parent.
    /// </summary>
    private static Transform Beside(SceneObject place, Vector3 at)
    {
        var it = SceneryPartsPage.Arrow().Transform;
        it.SetParent(place.Transform, false);
        it.LocalPosition = at;
        return it;
    }

    /// <summary>
    /// The second number of Range is a count, so i is -1, 0 and 1, and the arrows stand at x =
    /// -1.2, 0 and 1.2. The first in the list is the one on the left.
    /// </summary>
    private static List<SceneObject> Several(SceneObject place) => [.. Enumerable.Range(-1, 3).Select(i => Beside(place, new(i * 1.2f, 0.6f, 0)).SceneObject)];

    /// <summary>
    /// Gives a further arrow beside the main one with an alpha animation on it. The renderers are
    /// handed over here, so the caller can use the result at once.
    /// </summary>
    private static MeshAlphaAnimation Faded(SceneObject place)
    {
        var it = Beside(place, new(1.2f, 0.8f, 0)).SceneObject.Add<MeshAlphaAnimation>();
        it.InitWithRenderers([it.Get<MeshRenderer>()!]);
        return it;
    }

    /// <summary>Makes a timeline in which an object is seen for two moments.</summary>
    private static TimelinePlayer Blinks(SceneObject place, double seconds)
    {
        var seen = Beside(place, new(1.3f, 0.4f, 0)).SceneObject;
        var player = new SceneObject("Timeline").Add<TimelinePlayer>();
        player.Transform.SetParent(place.Transform, false);
        ActiveTrack track = new();
        // The clips are pairs of start and end. With 0.5 the object is seen from 0 to 0.5 and from
        // 1 to 1.5, and the timeline ends at 2, so it closes with a gap as long as a clip.
        track.Clips.AddRange([(0, seconds), (seconds * 2, seconds * 3)]);
        player.Timeline = new() { Duration = seconds * 4, Tracks = { track } };
        // Ties the track to the arrow that it shows and hides. Nothing here starts the player;
        // that is left to the component or the caller.
        player.SetBinding(track, seen);
        return player;
    }

    /// <summary>Adds a light. Lights do not shine on this page, so the figure's own colour shows their strength.</summary>
    /// <returns>The given number, so that it can be passed on to the component.</returns>
    private static float Lit(Component it, Color color, float number)
    {
        it.SceneObject.Add<Light>().Color = color;
        it.SceneObject.Add<Shine>();
        return number;
    }

    /// <summary>
    /// Paints the strength of the light on the figure in each late frame, since no light falls on
    /// the page.
    /// </summary>
    private sealed class Shine : Behaviour
    {
        protected override void OnLateFrame()
        {
            // An intensity of 0 gives black and 1 the light's own colour; the share handed to Lerp
            // is held at 3 at most. The colour goes to the renderer's block and not to its
            // material, which other arrows may share.
            if (Get<Light>() is { } light) Get<MeshRenderer>()!.Block[Shader.Id("_Color")] = Color.Lerp(Color.Black, light.Color, MathF.Min(light.Intensity, 3));
        }
    }

    /// <summary>
    /// Moves the arrow's mesh to a skinned renderer for components that look for one. The plain
    /// renderer is switched off, as otherwise the same mesh would be drawn twice.
    /// </summary>
    private static void Skinned(Component it)
    {
        var skin = it.SceneObject.Add<SkinnedMeshRenderer>();
        (skin.Mesh, skin.SharedMaterial, it.Get<MeshRenderer>()!.Enabled) = (it.Get<MeshFilter>()!.SharedMesh, Materials.Unit, false);
    }

    /// <summary>
    /// Hides the arrow and puts a sprite renderer in its place. The caller has to give it a sprite,
    /// as it has none yet.
    /// </summary>
    private static SpriteRenderer Pictured(Component it)
    {
        it.Get<MeshRenderer>()!.Enabled = false;
        return it.SceneObject.Add<SpriteRenderer>();
    }

    /// <summary>
    /// Puts the words on an object of their own at height 2, above the arrow, which stands at 1.
    /// </summary>
    private static TextMesh Said(SceneObject place, string words)
    {
        var it = new SceneObject("Words").Add<TextMesh>();
        it.Transform.SetParent(place.Transform, false);
        (it.Transform.LocalPosition, it.Text) = (new(0, 2, 0), words);
        return it;
    }

    /// <summary>
    /// Works in two ways. With an object, the sparks are added to it and its state is left as it
    /// is; without one, they get a new object that is switched off, to be used as a pattern.
    /// </summary>
    private static ParticleSystem Sparks(SceneObject? on = null)
    {
        var it = (on ?? new("Sparks")).Add<ParticleSystem>();
        (it.SharedMaterial, it.Loop, it.Rate, it.Life, it.Size, it.Speed, it.Color) = (EffectPictures.Get(Spot.Spark, true), true, (12, 12), (0.8f, 1.2f), (0.3f, 0.5f), (1, 2), (Palette.Gold, Palette.Of(Element.Fire)));
        if (on == null) it.SceneObject.SetActive(false);
        return it;
    }

    /// <summary>
    /// Both clips are shared by all players and animators here, which is possible because a pose
    /// depends only on the transform and the share it is given. Sway leans to 40 degrees at a share
    /// of 0.25 and to -40 at 0.75. Both clips end in the pose in which they begin, so the loop has
    /// no jump.
    /// </summary>
    private static readonly Clip _sway = new("Sway", 1.2f) { Wrap = WrapMode.Loop, Pose = (it, share) => it.LocalAngles = new(0, 0, 40 * MathF.Sin(share * MathF.Tau)) },
        _turn = new("Turn", 1.2f) { Wrap = WrapMode.Loop, Pose = (it, share) => it.LocalAngles = new(0, 360 * share, 0) };

    private static ClipPlayer Swaying(SceneObject it)
    {
        var player = it.Add<ClipPlayer>();
        // Both clips are added though only the sway is chosen, so that components which pick a
        // clip have more than one to pick from.
        player.Add(_sway);
        player.Add(_turn);
        (player.Clip, player.PlayOnEnable) = (_sway, true);
        return player;
    }

    /// <summary>
    /// Builds a graph of two states. The behaviours are put on "Turn" alone, and the only
    /// transition leads there on the trigger of that name. The components find parameters by these
    /// names, so renaming one here means changing the entries that use it.
    /// </summary>
    private static Animator Acting(SceneObject it, params StateBehaviour[] behaviours)
    {
        var animator = it.Add<Animator>();
        animator.Graph = new()
        {
            Parameters = { new("Turn", ParameterKind.Trigger), new("On", ParameterKind.Bool), new("Variation", ParameterKind.Float), new("RandomAnimation", ParameterKind.Int) },
            States = { new("Sway", _sway), new("Turn", _turn, 1, behaviours) }, Transitions = { new(null, "Turn", 0.1f, false, ("Turn", 1)) },
        };
        return animator;
    }

    /// <summary>Runs an action later. The timer belongs to the place, as the object on it may not be awake yet.</summary>
    private static void Later(Component on, float seconds, Action action) => on.GetInParents<Refill>(inactive: true)?.Run(FadeOverTime.After(seconds, action));

    /// <summary>Fills its place again when the component there has shown all that it does.</summary>
    private sealed class Refill : Behaviour
    {
        /// <summary>
        /// The time left starts at zero, so the first frame fills the place without a wait.
        /// </summary>
        private float _every, _left;
        private Action<SceneObject> _fill = null!;

        /// <summary>
        /// Must be called before the first frame, as the setup function is null until then. It
        /// leaves the time left alone, so it does not itself fill anything.
        /// </summary>
        public void Start(Action<SceneObject> fill, float every) => (_fill, _every) = (fill, every);

        protected override void OnFrame()
        {
            if ((_left -= Clock.Delta) > 0) return;
            _left = _every;
            // Timers of the last round have to end before its objects go; one that fired later
            // would act on a component that has been destroyed. The new round starts its own
            // timers in the setup, so this must also come before that.
            StopAll();
            // The children are copied to an array first, because destroying them may change the
            // very list that the loop walks through.
            foreach (var old in Transform.ToArray()) Destroy(old.SceneObject);
            _fill(SceneObject);
        }
    }
}
