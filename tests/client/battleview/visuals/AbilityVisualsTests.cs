/*
 * Checks how ability visuals play a tree of battle messages: that recipes end once and leave
 * nothing unplayed, that blows, projectiles and sweeps arrive when and where they should, and that
 * queries on messages pick the right ones. Most tests build a small tree with Stage, hand it to a
 * visuals component through Init and then Execute, and let time pass with Run before they look at
 * WasExecuted and at counters raised by callbacks. Others call the helpers for messages, the
 * effect pool or the board's sounds directly. Recipe and Tree serve the tests that need steps of
 * their own or messages that can be told apart.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient.Tests;

public sealed class AbilityVisualsTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case, so no case sees the messages, stubs
    /// or log of another.
    /// </summary>
    private readonly Stage _stage = new();

    /// <summary>
    /// With an empty array, code that walks all units finds none, and the recipes here have to work
    /// without any unit in view.
    /// </summary>
    public AbilityVisualsTests() => _stage.Views.On("GetAllUnitViews", _ => Array.Empty<UnitView>());

    public void Dispose() => _stage.Dispose();

    /// <summary>Any recipe.</summary>
    private sealed class Recipe : AActiveAbilityVisualsBase
    {
        /// <summary>
        /// Given the recipe itself, so that steps written in a test can reach its utilities and hit
        /// targets. Left alone, it ends at its first step.
        /// </summary>
        public Func<Recipe, IEnumerator> Steps = _ => Nothing();
        /// <summary>
        /// There are no unit views on this stage, so a recipe has to declare that it copes without
        /// a caster. Show adds further options to this one and does not replace it.
        /// </summary>
        public AbilityVisualsOption Options = AbilityVisualsOption.CanHandleNullCasterUnit;

        protected override AbilityVisualsConfig Config => new(Options);
        protected override IEnumerator ExecuteInternal() => Steps(this);
        /// <summary>
        /// The yield break makes this an iterator, so the caller gets an enumerator that ends at
        /// once and not null.
        /// </summary>
        private static IEnumerator Nothing() { yield break; }
    }

    /// <summary>
    /// Sets steps and options before Init, since Config is built from Options whenever it is read
    /// and must already be complete by then. The visuals are returned for tests that stop, dispose
    /// or question them later.
    /// </summary>
    private Recipe Show(GroupMessage group, Action onFinished, Func<Recipe, IEnumerator>? steps = null, AbilityVisualsOption more = default)
    {
        var visuals = new SceneObject("Visuals").Add<Recipe>();
        if (steps != null) visuals.Steps = steps;
        visuals.Options |= more;
        visuals.Init(_stage.Steps, _stage.Groups, _stage.Views.Object, _stage.Query.Object, new(null, null!, new()), group, [], null!);
        visuals.Execute(onFinished);
        return visuals;
    }

    /// <summary>
    /// One blow with a plain step before and after it, so HitTargets has exactly one entry and
    /// there are also messages that no hit would play.
    /// </summary>
    private static GroupMessage Attack() => Stage.Group(
        GroupType.Ability_Power, "Heal", Stage.Step(StepType.Info), Stage.Group(GroupType.Damage, null, Stage.Step(StepType.UnitDamaged)), Stage.Step(StepType.Info));

    /// <summary>
    /// The text of a case steers the stubs, the options and the steps below, so rewording one can
    /// silently change what it tests: "fails" is matched by its beginning, "goes on" by its end,
    /// and the last two as a whole.
    /// </summary>
    [Theory]
    [InlineData("ends")]
    [InlineData("fails")]
    [InlineData("fails, and the battle goes on")]
    [InlineData("waits for a routine that fails")]
    [InlineData("plays a message that fails")]
    [InlineData("is switched off")]
    [InlineData("is skipped")]
    public void WhateverARecipeDoesEverythingIsPlayedAndItsEndIsToldOnce(string what)
    {
        _stage.Views.On("HandleException", _ => what.EndsWith("goes on") ? HandleBattleExceptionResult.Handled : HandleBattleExceptionResult.NotHandled);
        // Only the case that plays AddReinforcementShield is meant to reach this; there the
        // failure comes from within a message and not from the recipe's own code.
        _stage.Hud.On("HandleReinforcementShieldsChange", _ => throw new InvalidOperationException("so may the HUD"));
        var (group, ends) = (Attack(), 0);
        var visuals = Show(group, () => ends++, Steps, what == "is skipped" ? AbilityVisualsOption.Skip : default);
        // A skipped recipe tells its end inside Execute, before any time has passed. The same
        // check after the run then shows that it is not told a second time.
        if (what == "is skipped") Assert.Equal(1, ends);
        if (what == "is switched off") visuals.SceneObject.SetActive(false);
        _stage.Run(2);
        Assert.Equal(1, ends);
        Assert.True(group.WasExecuted);
        Assert.False(visuals.IsExecuting());

        IEnumerator Steps(Recipe recipe)
        {
            // Waiting a frame first moves the failures out of Execute and into the running
            // routine.
            yield return null;
            if (what.StartsWith("fails")) throw new InvalidOperationException("a recipe may fail");
            // Here the exception is thrown in a nested routine, one frame after it starts, while
            // the recipe is waiting for it.
            if (what.StartsWith("waits")) yield return recipe.Run(Fail());
            if (what.StartsWith("plays")) recipe.Utils.Flow.Execute.ExecuteMessage(Stage.Step(StepType.AddReinforcementShield));
            // Far longer than the 2 seconds that are run, so an end that is told cannot come from
            // the recipe finishing by itself.
            if (what == "is switched off") yield return new WaitSeconds(100);
        }

        static IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("so may a part of it");
        }
    }

    [Fact]
    public void BlowsInGroupsOfTheirOwnAreStruckToo()
    {
        static GroupMessage Blow() => Stage.Group(GroupType.Damage, null, Stage.Step(StepType.UnitDamaged));
        var (first, second, ofAnother) = (Blow(), Blow(), Blow());
        // The first blow lies two groups deep and the second one group deep, both in groups of the
        // same ability. The third lies in another ability's group, so it is no hit target of this
        // one, though it is still part of what must be played.
        var group = Stage.Group(
            GroupType.Ability_Power, "PlagueWind", Stage.Group(GroupType.PlagueWind_Attack, null, Stage.Group(GroupType.PlagueWind_Attack1, null, first), second),
            Stage.Group(GroupType.Ability_Power, "OnToxicDamageAbility", ofAnother));
        var visuals = new SceneObject("Visuals").Add<StyledAbilityVisuals>();
        visuals.Init(_stage.Steps, _stage.Groups, _stage.Views.Object, _stage.Query.Object, new(null, null!, new()), group, [], null!);
        // The targets are known right after Init, in the order of the stream and without the blow
        // of the nested ability.
        Assert.Equal([first, second], visuals.HitTargets);
        visuals.Execute(() => { });
        _stage.Run(2);
        Assert.True(group.WasExecuted);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void WhatMustHitSomebodyIsSeenOnlyIfItDoes(bool hits)
    {
        var (group, wasSeen) = (hits ? Attack() : Stage.Group(GroupType.Ability_Power, "ParthianArrowAttack", Stage.Step(StepType.Info)), false);
        // The lambda is no iterator, so the flag is set the moment the steps are asked for, even
        // though the enumerator it returns is empty.
        Show(group, () => { }, _ => { wasSeen = true; return Enumerable.Empty<object>().GetEnumerator(); }, AbilityVisualsOption.NeedsAtLeastOneHitTarget);
        _stage.Run(1);
        Assert.Equal(hits, wasSeen);
        // Even when the recipe is not shown, its messages must be played, or the battle would lose
        // them.
        Assert.True(group.WasExecuted);
    }

    [Fact]
    public void AShotThatHurtsNobodyStillKnowsWhomItMisses()
    {
        // There is no damage group at all: the only trace of unit 7 is a tag on an Info step
        // inside an atomic group. Init must be enough to find it, since Execute is not called.
        var missed = Stage.Step(StepType.Info, (TagKey.Damage_Safe_Target_Unit_Id, 7));
        var group = Stage.Group(GroupType.Ability_Power, "HeavyRailRifle_Attack", Stage.Group(GroupType.Ability_AtomicGroup, null, missed));
        var visuals = new SceneObject("Visuals").Add<HeavyRailRifle_AttackVisuals>();
        visuals.Init(_stage.Steps, _stage.Groups, _stage.Views.Object, _stage.Query.Object, new(null, null!, new()), group, [], null!);
        Assert.Equal((EntityId)7, visuals.Utils.Stream.Info.GetEntityId(TagKey.Damage_Safe_Target_Unit_Id));
    }

    [Fact]
    public void AShotAtSomebodyWhoIsGoneByThenStillLeadsOn()
    {
        var (attack, hits) = (Attack(), 0);
        Show(attack, () => { }, recipe =>
        {
            // No view exists for the target, yet onHit must come exactly once and without a
            // warning, because recipes hang their next steps on it.
            recipe.Utils.Effects.Projectiles.SpawnProjectile(null!, new Vector3(), recipe.HitTargets[0], true, onHit: _ => hits++);
            return Enumerable.Empty<object>().GetEnumerator();
        });
        _stage.Run(1);
        Assert.Equal(1, hits);
        Assert.True(attack.WasExecuted);
        Assert.Empty(_stage.Logged(LogLevel.Warning));
    }

    /// <summary>An ability that looks like a normal attack, with a clip that tells of no blows.</summary>
    private sealed class Striker : ANormalAttackLikeAbilityVisualsBase
    {
        protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleNullCasterUnit);
        protected override IEnumerator ExecuteInternal() => PlayCasterNormalAttackDamageVisuals(HitTargets, GetWeapon());
    }

    /// <summary>
    /// With a weapon the blows fall one after another, without one they fall together.
    /// </summary>
    [Theory]
    [InlineData(true, "0 1 2 3")]
    [InlineData(false, "0 3")]   // all at the end
    public void WithoutEventsABlowFallsInEachFrame(bool hasWeapon, string expected)
    {
        GroupMessage[] blows = [.. Enumerable.Range(0, 3).Select(_ => Stage.Group(GroupType.Damage, null, Stage.Step(StepType.UnitDamaged)))];
        var visuals = new SceneObject("Visuals").Add<Striker>();
        visuals.IsAnimationsReady = false;
        if (hasWeapon) visuals.NormalAttackVisuals = new SceneObject("Weapons").Add<Brem_NormalAttackVisuals>().SceneObject;
        visuals.Init(_stage.Steps, _stage.Groups, _stage.Views.Object, _stage.Query.Object, new(null, null!, new()), Stage.Group(GroupType.Ability_Power, "Heal", blows), [], null!);
        visuals.Execute(() => { });
        // Ten samples, 0.1 s apart, count the blows played so far, and Distinct drops the repeats:
        // 0 1 2 3 3 3 becomes "0 1 2 3", while 0 0 3 3 becomes "0 3".
        List<int> fallen = [0];
        for (var i = 0; i < 10; i++)
        {
            _stage.Run(0.1f);
            fallen.Add(blows.Count(blow => blow.WasExecuted));
        }
        Assert.Equal(expected, string.Join(' ', fallen.Distinct()));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AShotThatStillWaitsAtTheEndOfTheBattleNeverLeaves(bool hasEnded)
    {
        var (hits, errors) = (0, new List<string>());
        // A failure in the delayed shot may end up in the log and not in the test, so errors and
        // exceptions logged by the world are gathered and must be none.
        World.Current.Logged += (kind, text, _) => { if (kind is LogKind.Error or LogKind.Exception) errors.Add(text); };
        var visuals = Show(Attack(), () => { });
        // The delay of 0.3 s outlasts the first run of 0.1 s, so the shot is still waiting when
        // the visuals are disposed. The case without disposal shows that the remaining 2 s are
        // enough for a hit.
        visuals.SpawnProjectile(AbilityArt.Projectile(Art.Element.Steel), default, new(0, 0, 1), new() { Delay = 0.3f }, _ => hits++, null);
        _stage.Run(0.1f);
        if (hasEnded) visuals.Dispose();
        _stage.Run(2);
        Assert.Equal(hasEnded ? 0 : 1, hits);
        Assert.Empty(errors);
    }

    [Fact]
    public void AWayThroughAGateEndsWhereItsLastStepLeads()
    {
        static StepMessage Step() => Stage.Step(StepType.ChangePosition);
        var (before, through, after) = (Step(), Step(), Step());
        // Moves inside TeleportTile belong to the way and are taken in the order of the stream.
        // The move inside TheQuickening is a separate ability's and is left out, or the way would
        // seem to end there.
        var group = Stage.Group(
            GroupType.Ability_Power, "SkyStrike", before, Stage.Group(GroupType.Ability_Power, "TeleportTile", through), after,
            Stage.Group(GroupType.Ability_Power, "TheQuickening", Step()));
        Assert.Equal([before, through, after], AbilityVisualsUtils.StreamMessages.GetMoves(group));
    }

    [Fact]
    public void HitsOfAStoppedExecutionDoNotHoldUpTheNextOne()
    {
        // Stopped at 0.1 s, the first execution still has a hit due at 0.5 s. It must neither tell
        // its end nor be waited for by the second execution, which runs the same steps on the same
        // component with a new group.
        var (first, second) = (0, 0);
        var visuals = Show(Attack(), () => first++, Hit);
        _stage.Run(0.1f);
        visuals.Stop();
        var group = Attack();
        visuals.Init(_stage.Steps, _stage.Groups, _stage.Views.Object, _stage.Query.Object, new(null, null!, new()), group, [], null!);
        visuals.Execute(() => second++);
        _stage.Run(3);
        Assert.Equal((0, 1), (first, second));
        Assert.True(group.WasExecuted);

        static IEnumerator Hit(Recipe recipe)
        {
            // The hit comes 0.2 s after the steps are over, so the execution has to wait for it
            // before it can tell its end.
            recipe.HitNextTarget(delay: 0.5f);
            yield return new WaitSeconds(0.3f);
        }
    }

    [Fact]
    public void EffectsComeBackToThePoolAsTheirTemplateStands()
    {
        // The template is inactive, yet what the pool hands out is active.
        SceneObject template = new("Spark");
        template.SetActive(false);
        var first = EffectPool.Get(template, new(1, 2, 3));
        Assert.True(first.ActiveInHierarchy);
        first.Transform.LocalScale = new(5);
        EffectPool.Release(first);
        Assert.False(first.ActiveInHierarchy);
        // The same object comes back, but with the scale of 5 and the position of the first use
        // undone; otherwise one effect's changes would show in the next.
        Assert.Same(first, EffectPool.Get(template));
        Assert.Equal((Vector3.One, default), (first.Transform.LocalScale, first.Transform.Position));

        // A release with a delay leaves the effect in use until then: still active at 0.3 s, gone
        // at 0.7 s.
        EffectPool.Release(first, seconds: 0.5f);
        _stage.Run(0.3f);
        Assert.True(first.ActiveInHierarchy);
        _stage.Run(0.4f);
        Assert.False(first.ActiveInHierarchy);

        // Whoever comes back before its time is not taken from its next user.
        var second = EffectPool.Get(template);
        // The delayed release is still pending when the effect is returned at once, and then
        // returned twice. It must lapse, or it would fire at 0.5 s and switch off the effect for
        // whoever took it next; the run of 1 s goes past that moment.
        EffectPool.Release(second, seconds: 0.5f);
        EffectPool.Release(second);
        EffectPool.Release(second);
        Assert.Same(second, EffectPool.Get(template));
        _stage.Run(1);
        Assert.True(second.ActiveInHierarchy);

        // An object that did not come from the pool is destroyed when released. The variable still
        // holds a reference, so the comparison with null relies on SceneObject treating destroyed
        // objects as null.
        SceneObject foreign = new("Foreign");
        EffectPool.Release(foreign);
        _stage.Run(0.1f);
        Assert.True(foreign == null);
    }

    [Fact]
    public void ProjectilesLandWhereTheyAimAndFlyAgain()
    {
        SceneObject template = new("Bolt");
        // The speed stays at 10. The targets are about 5.8 and 10.4 away, so both flights are
        // still under way at 0.3 s and over by 1.8 s.
        template.Add<Projectile>().SpeedOverTime = Curve.Linear(10, 10);
        // The second round takes a bolt after the first has gone back, with a different target, so
        // anything left over from the first flight would show as a wrong landing or a missing
        // call.
        for (var flight = 1; flight <= 2; flight++)
        {
            var bolt = EffectPool.Get(template, default).Get<Projectile>()!;
            List<string> told = [];
            Vector3 target = new(flight * 5, 0, 3), landed = default;
            bolt.SetTarget(target);
            // The place is noted inside the hit callback, since the bolt is out of use once the
            // flight is finished. The hit must be told before the end.
            bolt.StartFlying(_ =>
            {
                told.Add("hit");
                landed = bolt.Transform.Position;
            }, () => told.Add("finished"));
            _stage.Run(0.3f);
            Assert.Empty(told);
            _stage.Run(1.5f);
            Assert.Equal(["hit", "finished"], told);
            Assert.Equal(target, landed);
            Assert.False(bolt.SceneObject.ActiveInHierarchy);
        }
    }

    /// <summary>It leaves upwards first.</summary>
    [Fact]
    public void ASeekerFindsItsTargetOnEachFlight()
    {
        SceneObject template = new("Seeker");
        template.Add<SeekerProjectile>();
        for (var flight = 1; flight <= 2; flight++)
        {
            var seeker = EffectPool.Get(template, default).Get<SeekerProjectile>()!;
            var (hits, landed, target) = (0, Vector3.Zero, new Vector3(flight * 5, 0, 3));
            // It starts straight up although the target lies at height 0, so a height above 0.5
            // after 0.2 s shows that the first direction was followed.
            seeker.Init(Vector3.UnitY, target);
            seeker.StartFlying(at => (hits, landed) = (hits + 1, at), () => { });
            _stage.Run(0.2f);
            Assert.True(seeker.Transform.Position.Y > 0.5f);
            _stage.Run(3);
            Assert.Equal(1, hits);
            // The comparison rounds to three decimals, so the seeker has to land on the target and
            // not merely near it.
            Assert.Equal(0, Vector3.Distance(target, landed), 3);
        }
    }

    [Fact]
    public void AProjectileWithSeveralTargetsReportsEachWhereItPassesIt()
    {
        var bolt = new SceneObject("Chain").Add<MultiTargetProjectile>();
        bolt.Transform.Position = new(20, 0, 0); // as far from the middle of the world as the targets
        bolt.overallTime = 3;
        // The start and the three targets are the corners of a square around the middle, each a
        // quarter turn from the next.
        List<Vector3> targets = [new(0, 0, 20), new(-20, 0, 0), new(0, 0, -20)], places = [];
        var ends = 0;
        // The way back to the start is flown too, but it is no target: three places are reported
        // and the end is told once.
        bolt.SetTargets(targets, returnToStartPosition: true);
        bolt.StartFlying(places.Add, () => ends++);
        _stage.Run(4);
        Assert.Equal(1, ends);
        Assert.Equal(targets.Count, places.Count);
        // Neighbouring corners are about 28 apart, so a tolerance of 5 allows for a frame's flight
        // but not for a report at the wrong target.
        for (var i = 0; i < targets.Count; i++) Assert.InRange(Vector3.Distance(targets[i], places[i]), 0, 5);
    }

    [Fact]
    public void OrderAndEffectsOfMessages()
    {
        AbilityVisualsUtils utils = new(_stage.Views.Object, _stage.Query.Object, null!, _stage.Steps, _stage.Groups, null);
        var messages = utils.Stream.Messages;
        IMessage a = Stage.Step(StepType.Info), b = Stage.Step(StepType.Info);
        // Putting both into one group gives them an order, as messages can be compared only within
        // a common tree.
        _ = Stage.Group(GroupType.Damage, null, a, b);
        // The second argument is the one asked about: IsAfter(a, b) means that b comes after a. A
        // message counts as after itself, whereas IsBefore is strict.
        Assert.Equal((true, false, true), (messages.IsAfter(a, b), messages.IsAfter(b, a), messages.IsAfter(a, a)));
        Assert.Equal((false, true, false), (messages.IsBefore(a, b), messages.IsBefore(b, a), messages.IsBefore(a, a)));
        // The other step belongs to no tree shared with a, so there is no order and the answer is
        // false.
        Assert.False(messages.IsAfter(a, Stage.Step(StepType.Info)));

        // Gained and lost by the same unit: neither is shown. Another effect stays.
        GroupMessage gain = Stage.Group(GroupType.Effect_Refresh, "Bleeding", Stage.Step(StepType.ReceiveEffect)),
            loss = Stage.Group(GroupType.Effect_Refresh, "Bleeding", Stage.Step(StepType.LoseEffect)),
            other = Stage.Group(GroupType.Effect_Refresh, "Overwatch_AutoAttack", Stage.Step(StepType.ReceiveEffect));
        // The groups are emptied in place and not taken off the list, which is why their counts
        // are checked.
        messages.FilterOutGroupsWhichHaveAddAndRemoveOfSameEffect([gain, loss, other]);
        Assert.Equal((0, 0, 1), (gain.Count(), loss.Count(), other.Count()));

        // Whoever falls had it until then.
        (gain, loss) = (Stage.Group(GroupType.Effect_Refresh, "Bleeding", Stage.Step(StepType.ReceiveEffect)), Stage.Group(GroupType.Effect_Refresh, "Bleeding", Stage.Step(StepType.LoseEffect)));
        // The order matters: the unit is removed between gaining and losing the effect, and so
        // both groups keep their step.
        _ = Stage.Group(GroupType.Ability_Power, "KillCommand", gain, Stage.Step(StepType.RemoveUnit), loss);
        messages.FilterOutGroupsWhichHaveAddAndRemoveOfSameEffect([gain, loss]);
        Assert.Equal((1, 1), (gain.Count(), loss.Count()));

        // What is taken out stays with its group; the rest goes to the new one.
        GroupMessage blow = Stage.Group(GroupType.Damage, null), attack = Stage.Group(GroupType.Attack, "Ironbark", a, blow, b);
        // The loose steps a and b move to a new group and get it as their parent, while the blow
        // still points to the attack it came from.
        var (rebuilt, extracted) = messages.SeparateMessagesFromGroups([attack], GroupType.Damage);
        Assert.Equal([blow], extracted);
        Assert.Equal([a, b], rebuilt.Single().Messages);
        Assert.Equal((attack, rebuilt[0]), (blow.Parent, b.Parent));
        // The condition turns down just the ability it names; the attack carries "Ironbark" as its
        // source.
        Assert.Equal((false, true), (AbilityVisualsBase.GroupAbilityCondition_Except(TriggeredAbilityType.Ironbark)(attack), AbilityVisualsBase.GroupAbilityCondition_Except(TriggeredAbilityType.BleedingDamage)(attack)));
    }

    [Theory]
    [InlineData(true, "left ahead right")]
    [InlineData(false, "right ahead left")]
    public void ASweepPassesEverythingOnce(bool leftToRight, string expected)
    {
        AbilityVisualsUtils utils = new(_stage.Views.Object, _stage.Query.Object, null!, _stage.Steps, _stage.Groups, null);
        // Listed in an order that fits neither expectation, so the result can only come from the
        // facing values and the direction.
        Dictionary<IMessage, string> names = new() { [Stage.Step(StepType.Info)] = "ahead", [Stage.Step(StepType.Info)] = "right", [Stage.Step(StepType.Info)] = "left" };
        // The smaller value is met first when sweeping left to right: 0.2, 1, 1.8. In the other
        // direction the order is reversed.
        var facing = names.ToDictionary(pair => pair.Key, pair => pair.Value switch { "left" => 0.2f, "ahead" => 1, _ => 1.8f });
        List<string> passed = [];
        // The sweep is a routine and does nothing by itself, so a host object is needed to run it.
        new SceneObject("Host").Add<CallbackGameObject>().Run(
            utils.Effects.General.SpawnWhenFacing(1, 2, 0, leftToRight, [.. names.Keys], message => passed.Add(names[message]), facing));
        _stage.Run(2.5f);
        Assert.Equal(expected, string.Join(" ", passed));
    }

    /// <summary>The first blow lands in the very frame in which the sweep is there.</summary>
    [Fact]
    public void ASweepSpreadsWhatItPassesAtOnce()
    {
        AbilityVisualsUtils utils = new(_stage.Views.Object, _stage.Query.Object, null!, _stage.Steps, _stage.Groups, null);
        List<IMessage> messages = [Stage.Step(StepType.Info), Stage.Step(StepType.Info), Stage.Step(StepType.Info)], passed = [];
        // All three share the facing 0.5, so the sweep reaches them together and has to spread
        // them itself.
        var sweep = utils.Effects.General.SpawnWhenFacing(1, 2, 1, true, [.. messages], passed.Add, messages.ToDictionary(message => message, _ => 0.5f));
        List<int> counts = [];
        // The routine is stepped by hand to see single frames. One more message must have passed
        // after each step, the first included; if the routine ended early, the counts would be too
        // few and the test would fail.
        for (var i = 0; i < 3 && sweep.MoveNext(); i++) counts.Add(passed.Count);
        Assert.Equal([1, 2, 3], counts);
    }

    [Fact]
    public void BoardsWithMuchWaterSoundLikeIt()
    {
        SoundEvent plain = new() { Name = "plain" }, shore = new() { Name = "shore" }, sea = new() { Name = "sea" }, lava = new() { Name = "lava" };
        SoundThemeSetup setup = new([new()
        {
            // Water has two steps, from 0.3 and from 0.5 of the tiles. Lava is matched by tile
            // name and without a threshold, and the spaces around that name must not matter.
            theme = Boards.Theme.mars, defaultAmbience = plain, ambienceConfig =
            [
                new() { ambience = shore, tileType = "Water", fractionThreshold = 0.3f }, new() { ambience = sea, tileType = "Water", fractionThreshold = 0.5f },
                new() { ambience = lava, tileNameOverrides = [" Hex_S1_Lava_01 "] },
            ],
        }]);
        // The shares of water are 0, 2/5, 3/4 and 1/4. So the first board is plain, the second
        // passes 0.3 only, the third passes both and takes the higher, and in the last the water
        // is too little while a single lava tile is enough.
        Assert.Equal([plain, shore, sea, lava], new[] { "....", "WW..." , "WWW.", "WL.." }.Select(tiles => setup.GetAmbience(BoardOf(tiles))));

        static KalnBoardType BoardOf(string tiles) => new()
        {
            Theme = Boards.Theme.mars, Width = 1, PlayableMinCol = 0, PlayableMaxCol = 0, VisualTiles = [new()
            {
                Tile = [.. tiles.Select(tile => new BoardTileVisualConfiguration
                {
                    Style = 1, Configuration = new() { TileId = tile switch { 'W' => "Water", 'L' => "Lava", _ => "Plain" } },
                })],
            }],
        };
    }

    /// <summary>Of one ability with an arrival, an effect, an answer that moves somebody, a blow and a price, each named here by its only step.</summary>
    private static readonly Dictionary<string, Func<Recipe, Tree, object?>> _plays = new()
    {
        ["blow: groups of a type"] = (it, _) => Do(() => it.ExecuteGroupMessages(GroupType.Damage)),
        ["price: changes of a unit"] = (it, _) => Do(() => it.ExecuteChangeStatMessages((EntityId)1)),
        ["effect: groups that fit"] = (it, _) => it.WaitForExecuteGroupMessages(group => group.Source == "Bleeding"),
        ["price: all but groups"] = (it, all) => Do(() => it.ExecuteMessagesExcept(all.Root.Messages, message => message.Group != null)),
        ["arrival effect: until"] = (it, all) => Do(() => it.ExecuteMessagesUntilMessage(all.Root.Messages, all.Answer)),
        ["blow: of an entity"] = (it, all) => it.Utils.Flow.Execute.ExecuteAndWaitForMessagesByEntityId(it.Utils.Stream.Messages.GetMessagesByEntity([all.Blow, all.Effect]), (EntityId)4),
        ["move: what moves somebody"] = (it, all) => it.Utils.Flow.Execute.ExecuteAndWaitForMoveUnitMessagesFromPassiveAbilities(all.Root, (EntityId)3, all.Blow),
        ["move: answers to an arrival"] = (it, all) => it.Utils.Flow.Execute.ExecuteAndWaitPassiveAbilityRespondingToAddUnitMessages([all.Arrival]),
        ["move: by ability"] = (it, _) => it.Utils.Flow.Execute.ExecuteAndWaitForAbilityGroupMessages(TriggeredAbilityType.SavageKiller),
        ["move: by ability, at once"] = (it, _) => Do(() => it.Utils.Flow.Execute.ExecuteAbilityGroupMessages(TriggeredAbilityType.SavageKiller)),
        ["effect: by effect"] = (it, _) => Do(() => Assert.True(it.Utils.Flow.Execute.ExecuteAbilityGroupMessages(EffectType.Bleeding))),
        ["effect: refreshed"] = (it, _) => Do(() => it.Utils.Flow.Execute.ExecuteEffectRefreshMessages(EffectType.Bleeding)),
        ["blow: prepared"] = (it, all) => Do(() => it.Utils.Flow.Execute.ExecuteQueueableMessages(it.CreateSequentialAction([all.Blow]))),
        ["price: prepared, and waited for"] = (it, all) => it.Utils.Flow.Execute.ExecuteAndWaitForQueueableMessages(it.CreateSequentialAction([all.Price])),
        ["blow: later"] = (it, all) => it.Utils.Flow.Execute.DelayedExecuteMessage(0.3f, all.Blow),
        [": later still"] = (it, all) => it.Utils.Flow.Execute.DelayedExecuteMessage(3, all.Blow),
        [": never played"] = (it, all) => WaitThenPlay(it, all.Blow, it.Utils.Flow.Wait.WaitForMessagesDoneExecuting([all.Blow])),
        [": no sub-object tells of hits"] = (it, all) => WaitThenPlay(it, all.Blow, it.WaitForHitNextTargetOfSubObject(null!)),
        ["blow: without a unit there is no transition"] = (it, all) => WaitThenPlay(it, all.Blow, it.Utils.Flow.Wait.WaitForNextAnimationTransition(null!)),
    };

    /// <summary>
    /// The five parts differ in type, source and entity, so a play can pick one by any of these.
    /// Price is a bare step where the others are groups, which is what tells it apart in "all but
    /// groups".
    /// </summary>
    private sealed record Tree(GroupMessage Root, GroupMessage Arrival, GroupMessage Effect, GroupMessage Answer, GroupMessage Blow, StepMessage Price)
    {
        /// <summary>
        /// Grows new messages for each call, since being executed is a mark that stays on a message
        /// and would spill over into the next case.
        /// </summary>
        public static Tree Grow()
        {
            // Unlike the helpers of Stage, these take the entity explicitly, because several plays
            // choose their messages by it.
            static StepMessage Step(StepType type, int entity, params (TagKey Key, int Value)[] tags) => new(null, (EntityId)entity, type, new(tags.Select(tag => KeyValuePair.Create(tag.Key, tag.Value))));
            static GroupMessage Group(GroupType type, string? source, int entity, EntityId? target, params IMessage[] messages) => new(null, (EntityId)entity, type, source, target, [.. messages]);
            var (arrival, effect) = (Group(GroupType.AddUnit, null, 5, null, Step(StepType.Info, 5)), Group(GroupType.Effect_Refresh, "Bleeding", 2, null, Step(StepType.ActivateEffect, 2)));
            // The answer is given by unit 1 to unit 5, which has just arrived, but the step inside
            // moves unit 3. The plays rely on these being three different ids.
            var (answer, blow) = (Group(GroupType.Ability_Power, "SavageKiller", 1, (EntityId)5, Step(StepType.ChangePosition, 3)), Group(GroupType.Damage, null, 4, null, Step(StepType.UnitDamaged, 4)));
            var price = Step(StepType.ChangeStats, 1);
            // The order of the children is part of the test: playing until the answer covers the
            // arrival and the effect and nothing more.
            return new(Group(GroupType.Ability_Power, "Heal", 1, null, arrival, effect, answer, blow, price), arrival, effect, answer, blow, price);
        }

        /// <summary>
        /// Names the parts in the order of the tree, whatever order they were played in.
        /// Expectations such as "arrival effect" have to be written that way round.
        /// </summary>
        public string Played => string.Join(' ', new (string Name, IMessage Message)[] { ("arrival", Arrival), ("effect", Effect), ("move", Answer), ("blow", Blow), ("price", Price) }
            .Where(it => it.Message.WasExecuted).Select(it => it.Name));
    }

    /// <summary>
    /// Public and static because MemberData looks it up by name; a play added to the dictionary
    /// becomes a case without further work.
    /// </summary>
    public static TheoryData<string> Plays => [.. _plays.Keys];

    [Theory]
    [MemberData(nameof(Plays))]
    public void ARecipePlaysWhatItNamesAndNothingElse(string what)
    {
        var all = Tree.Grow();
        // The play is looked up and started only when the recipe asks for its steps, after Init,
        // so it finds the utilities ready.
        Show(all.Root, () => { }, recipe => Steps(recipe, _plays[what](recipe, all)));
        // One second lies between the two delayed plays: the delay of 0.3 s is over by then, the
        // delay of 3 s is not.
        _stage.Run(1);
        // What stands before the colon is the expected result, so a key that begins with a colon
        // expects that nothing was played.
        Assert.Equal(what.Split(':')[0], all.Played);

        static IEnumerator Steps(Recipe recipe, object? routine)
        {
            yield return routine;
            // The end of the recipe would play the rest.
            yield return new WaitSeconds(100);
        }
    }

    /// <summary>
    /// Lets a call that finishes at once stand where a routine is expected. It acts before the
    /// recipe's first step, and the null it returns makes the recipe wait a frame.
    /// </summary>
    private static object? Do(Action action)
    {
        action();
        return null;
    }

    /// <summary>
    /// Makes the end of a wait visible by playing a message after it. If the wait goes on, as when
    /// it waits for the very blow that would follow it, nothing is played.
    /// </summary>
    private static IEnumerator WaitThenPlay(Recipe recipe, IMessage message, IEnumerator wait)
    {
        yield return wait;
        recipe.Utils.Flow.Execute.ExecuteMessage(message);
    }

    [Fact]
    public void WhatARecipeAsksOfItsMessages()
    {
        var all = Tree.Grow();
        // The long wait keeps the recipe from ending and playing the rest, so the messages are
        // still untouched when they are asked about below.
        var it = Show(all.Root, () => { }, _ => new List<object> { new WaitSeconds(100) }.GetEnumerator());
        var (messages, flow) = (it.Utils.Stream.Messages, it.Utils.Flow.Execute);
        Assert.Equal([all.Effect, all.Effect], [it.GetEffectMessage(EffectType.Bleeding), it.GetEffectMessageRecursively(EffectType.Bleeding)]);
        Assert.Equal([all.Blow], AbilityVisualsBase.GetGroupMessagesFromGroups(AbilityVisualsBase.ConvertMessages(all.Root.Messages), GroupType.Damage));
        Assert.Equal([all.Effect], messages.GetActivateEffectMessages(all.Root, EffectType.Bleeding));
        Assert.Empty(messages.GetMessagesByEffectTargetEntity([all.Effect, all.Blow]));   // nobody gains or loses anything
        var gain = Stage.Group(GroupType.Effect_Refresh, "Bleeding", Stage.Step(StepType.ReceiveEffect));
        // Only the group that gains an effect is listed, under the entity of its step; steps made
        // by Stage without an id come under 1.
        Assert.Equal([gain], messages.GetMessagesByEffectTargetEntity([all.Effect, gain])[(EntityId)1]);
        // The answer by unit 1 to unit 5 stands before the blow, so there is something to play
        // first. Nothing of the kind stands before the answer itself.
        Assert.Equal((true, false), (flow.CheckIfAbilitiesToExecuteBeforeMessage(all.Root, (EntityId)5, all.Blow), flow.CheckIfAbilitiesToExecuteBeforeMessage(all.Root, (EntityId)5, all.Answer)));
        Assert.False(messages.WasAlreadyExecuted(all.Price));
        // WasAlreadyExecuted warns as well as answers, but only when the answer is yes. The log is
        // therefore checked before the price is marked and again after.
        Assert.Empty(_stage.Logged(LogLevel.Warning));
        all.Price.SetExecuted();
        Assert.True(messages.WasAlreadyExecuted(all.Price));
        Assert.Equal(["AbilityVisualsUtils: Message has already been executed"], _stage.Logged(LogLevel.Warning));
    }
}
