/*
 * Plays battles from ability rows in a game world and checks what the views show, not only what
 * the rules compute. A battle test takes a row from Find or writes one in place, lets Begin open
 * the scene, and runs the row's actions through TestBattle, usually stepping the world with Wait
 * until the views have caught up. Checks of a passing moment sit inside the condition given to
 * Wait, which is asked after each frame. The content is loaded once and shared by the tests of the
 * class.
 */
using System.Numerics;
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Rows of abilities as players see them.</summary>
public class AbilityLookTests
{
    /// <summary>
    /// At 1/30 second each, 900 frames give a battle up to 30 seconds of game time before Wait
    /// gives up, and a Blink is a tenth of a second.
    /// </summary>
    private const int MostFrames = 900, Blink = 3;
    private const float Step = 1 / 30f, Near = 0.1f;

    /// <summary>
    /// Static fields are set in the order of the text, so the content must stay above the battles
    /// that are built from it.
    /// </summary>
    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    private static readonly TestBattleContent _battles = new(_content);

    /// <summary>Where the configuration wants it, no page waits for one.</summary>
    [Fact, Trait("Category", "Slow")]
    public void TheSignsOfAllAbilitiesCanBeMadeAhead()
    {
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        Startup.PreloadAllAbilityIcons();
        world.Step();
        // The game goes on meanwhile.
        Assert.True(KalnAssets.WaitForAllLoading().MoveNext());
        // Steps only while something is still loading, and for 5000 frames at most. The assertion
        // after the loop tells a finished load from one that was given up.
        for (var frame = 0; frame < 5000 && KalnAssets.WaitForAllLoading().MoveNext(); frame++) world.Step();
        Assert.False(KalnAssets.WaitForAllLoading().MoveNext());
        Assert.All(Enum.GetValues<TriggeredAbilityType>(), it => Assert.NotNull(KalnAssets.LoadAsset<Sprite>(NamingConventions.Units.TriggeredAbilitySprite(it), "page")));
        Assert.Empty(errors);
    }

    /// <summary>Their figures leave the ground, the board or the picture on the way, also when the blow kills.</summary>
    [Theory]
    [InlineData("HammerOfWrath", 1000), InlineData("KissOfDeath", 1000), InlineData("KissOfDeath", 60), InlineData("GrapnelLauncher", 1000), InlineData("GrapnelLauncher", 60)]
    [InlineData("LivingBatteringRam", 1000), InlineData("LivingBatteringRam", 60), InlineData("ItItches", 1000), InlineData("DutyEternal", 1000)]
    [InlineData("Bounce", 1000), InlineData("SaviorProtocols", 1000), InlineData("CallGnawerSwarms", 1000), InlineData("PileIn", 1000)]
    [InlineData("EjectEject", 1000), InlineData("SwordStorm", 60), InlineData("LightOfCaldreth", 60), InlineData("FloodOfCrabs", 60)]
    [InlineData("MortisRound", 1000), InlineData("MortisRound", 60), InlineData("ScarabHive", 1000), InlineData("SlashingDive", 60)]
    public void EverybodyStandsWhereTheBattleSaysAndItGoesOn(string ability, int healthOfEnemies)
    {
        var row = Find(ability);
        // Must come before Begin, which builds the battle from this row. Units of the first team
        // keep the health their row gives them.
        foreach (var unit in row.Test.PredefinedUnits)
            if (unit.TeamPlayerIndex.Unfold().TeamId != TeamId.Team1_Default) unit.Health = healthOfEnemies;
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var view = Begin(world, row, speed: 2);
        TestBattle battle = new(view.Runner!);
        foreach (var action in row.Test.Actions)
        {
            // The next action starts only when the views have caught up with this one, so a
            // standstill is blamed on the action that caused it.
            battle.Run(action);
            Assert.True(Wait(world, () => view.GameViews.IsUpToDate), $"the battle stands still after {action.Type} {action.Ability}");
        }
        Assert.Empty(errors);
        var state = view.Runner!.Match.GetState();
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
        {
            var figure = view.GameViews.GetUnitView(unit.Id);
            Assert.Equal(unit.GetTileIds(state), figure!.Tiles.Select(tile => tile.Id));
            // The figure must stand within 0.1 of where its tiles put it. The next two checks want
            // its inner offset back near zero and its scale between 0.9 and 1.1, so that no
            // half-finished movement is left over.
            Assert.InRange(Vector3.Distance(figure.Position, figure.CalculatePositionBasedOnCurrentTiles()), 0, Near);
            Assert.InRange(figure.Transform.LocalPosition.Length(), 0, Near);
            Assert.InRange(figure.Transform.LocalScale.X, 1 - Near, 1 + Near);
        }
    }

    /// <summary>However many an ability strikes one after the other, nobody waits for long, or takes the battle for stuck.</summary>
    [Theory, InlineData("RazorClaws", 240)]
    public void BlowsAtManyFollowEachOtherQuickly(string ability, int mostFrames)
    {
        AbilityRow row = new($"{ability}: u 3/4, A 4/4, B 4/3, C 4/5, D 3/3, E 3/5, F 2/4, G 2/3, H 2/5 | A => A hurt", _battles.FindOwner);
        foreach (var unit in row.Test.PredefinedUnits)
            if (unit.TeamPlayerIndex.Unfold().TeamId != TeamId.Team1_Default) unit.Health = 20;
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        var view = Begin(world, row, speed: 1);
        // Taken after Begin, so opening the scene does not count. The 240 frames allowed are 8
        // seconds of game time.
        var start = Clock.Frame;
        new TestBattle(view.Runner).Run(row.Test.Actions[0]);
        Assert.True(Wait(world, () => view.GameViews.IsUpToDate), "the battle stands still");
        // Six must be gone, or the time measured would be that of a blow that struck too few to
        // prove anything.
        Assert.Equal(6, row.Test.PredefinedUnits.Count - view.Runner.Match.GetState().GetPool(EntityPool.AliveUnits).Count);
        Assert.Empty(errors);
        Assert.InRange(Clock.Frame - start, 0, mostFrames);
    }

    /// <summary>Not only when all is over, as if it had nothing to do with the blow.</summary>
    [Theory]
    [InlineData("DarkDragon", EffectType.Darkness)]
    [InlineData("FrostSpikes", EffectType.Ice)]
    [InlineData("WebChuck", EffectType.SpiderWeb)]
    public void WhatABlowLeavesOnTheGroundComesWithIt(string ability, EffectType ground)
    {
        var row = Find(ability);
        using var world = GameWorld.Open();
        var view = Begin(world, row, speed: 1);
        new TestBattle(view.Runner!).Run(row.Test.Actions[0]);
        // Ends in the first frame in which somebody has lost health, while the rest of the action
        // may still be playing. The ground then has three more frames to change.
        Assert.True(Wait(world, () => Struck() != null), "nobody is struck");
        for (var frame = 0; frame < Blink; frame++) world.Step(Step);
        Assert.True(Struck()!.MainTile!.HasEffect(ground));

        // Looks anew at each call: the first unit below the health it began with, or null while
        // nobody is hurt.
        UnitView? Struck() => view.GameViews.GetAllUnitViews().FirstOrDefault(unit => unit.Health < unit.InitialHealth);
    }

    /// <summary>A number that appears over somebody whom nothing has touched tells nobody where it comes from.</summary>
    [Theory]
    [InlineData("TheBetrayer"), InlineData("HypersensoryAbilities"), InlineData("PowerTrip"), InlineData("SorcerousFacade"), InlineData("SolarAtomizer")]
    [InlineData("SlashingDive"), InlineData("TheWrathOfUlveshUnleashed"), InlineData("Stormcaller"), InlineData("SilentDeath")]
    public void WhoeverLosesHealthIsSeenToBeStruck(string ability)
    {
        const int justNow = 5;
        const float here = 2.2f;
        var row = Find(ability);
        using var world = GameWorld.Open();
        var view = Begin(world, row, speed: 1);
        TestBattle battle = new(view.Runner);
        // Holds each effect with the frame in which it was first noticed, from which its age is
        // reckoned.
        Dictionary<SceneObject, int> seen = [];
        var health = view.GameViews.GetAllUnitViews().ToDictionary(unit => unit, unit => unit.Health);
        foreach (var action in row.Test.Actions)
        {
            battle.Run(action);
            // IsOver does the checking while Wait steps, so a loss of health is judged in the very
            // frame in which it shows.
            Assert.True(Wait(world, IsOver), "the battle stands still");
        }

        bool IsOver()
        {
            var effects = SceneObject.FindAll<Art.EffectEnd>().Select(effect => effect.SceneObject).ToHashSet();
            // Effects that are gone are forgotten, so an object that shows up again counts as new.
            foreach (var gone in seen.Keys.Where(effect => !effects.Contains(effect)).ToArray()) seen.Remove(gone);
            // TryAdd keeps the first frame: an effect first seen in frame 100 explains losses up
            // to frame 105 and none after that, however long it stays.
            foreach (var effect in effects) seen.TryAdd(effect, Clock.Frame);
            // Walks a copy, because the loop writes the new health back. Gains are written back as
            // well, so the next loss is measured from the latest figure.
            foreach (var (unit, before) in health.ToArray())
            {
                if (unit.Health < before)
                    Assert.True(seen.Any(effect => Clock.Frame - effect.Value <= justNow && Vector3.Distance(effect.Key.Transform.Position, unit.Position) < here),
                        $"{unit.UnitId} falls from {before} to {unit.Health} by nothing");
                health[unit] = unit.Health;
            }
            return view.GameViews.IsUpToDate;
        }
    }

    /// <summary>Abilities that only change the numbers of a blow are seen when they do.</summary>
    [Theory]
    [InlineData("AvalancheOfMuscle", "muscle")] // more damage
    [InlineData("CouchedLance", "spear")] // a higher statistic
    [InlineData("SynapticInsight", "brain")] // more hits
    [InlineData("Ramshackle", "shack")] // less damage
    [InlineData("AblativePlating", "plating")] // no effect tells of it
    public void WhatChangesABlowIsSeen(string ability, string thing)
    {
        var row = Find(ability);
        using var world = GameWorld.Open();
        var view = Begin(world, row, speed: 1);
        TestBattle battle = new(view.Runner);
        HashSet<string> seen = [];
        foreach (var action in row.Test.Actions)
        {
            battle.Run(action);
            Assert.True(Wait(world, () =>
            {
                // Gathered after each frame, since a plate may be gone by the time the views are
                // up to date.
                seen.UnionWith(SceneObject.FindAll<Art.SignPlate>().Select(it => it.Thing));
                return view.GameViews.IsUpToDate;
            }), "the battle stands still");
        }
        Assert.Contains(thing, seen);
    }

    /// <summary>Whoever leaves marked ground in time sees what would have hit him.</summary>
    [Theory]
    [InlineData("PoundThemToDust: u 3/4, A 4/4, B 6/8 | A, A dies, end 2 =>", 4, 5)]
    [InlineData("TheWailingDoomStrikes: u 3/4 boss on=3/5 on=3/3 on=4/4 on=4/3 on=2/4 on=2/3, A 5/5, B 0/0 | A, A dies, end 2 =>", 6, 4)]
    public void AnnouncedBlowsLandWhereNobodyStands(string line, int column, int row)
    {
        AbilityRow test = new(line, _battles.FindOwner);
        using var world = GameWorld.Open();
        var view = Begin(world, test, speed: 1);
        TestBattle battle = new(view.Runner);
        var place = view.GameViews.GetAllTiles().First(tile => (tile.LogicalPosition.Column, tile.LogicalPosition.Row) == (column, row)).Position;
        var isHit = false;
        // The last two actions are kept apart, for only while they play does a hit on the place
        // count.
        foreach (var action in test.Test.Actions.SkipLast(2)) Assert.True(Do(action));
        // These 150 frames, 5 seconds, give effects of the earlier actions time to run out before
        // isHit is cleared. Otherwise one of them could pass for the announced blow.
        for (var frame = 0; frame < 150; frame++) world.Step(Step);
        isHit = false;
        foreach (var action in test.Test.Actions.TakeLast(2)) Assert.True(Do(action));
        Assert.True(isHit);

        bool Do(TestBattleAction action)
        {
            battle.Run(action);
            return Wait(world, () =>
            {
                // The |= keeps a hit from an earlier frame, because the effect may have vanished
                // when the views are done.
                isHit |= SceneObject.FindAll<Art.EffectEnd>().Any(effect => Vector3.Distance(effect.Transform.Position, place) < 1);
                return view.GameViews.IsUpToDate;
            });
        }
    }

    /// <summary>Otherwise it would aim past whomever its carrier turns to next.</summary>
    [Fact]
    public void ATurretLooksAheadAgainAfterItsShot()
    {
        using var world = GameWorld.Open();
        AbilityRow row = new("PoundThemToDust: u 3/4, A 4/4, B 6/8 | A, A dies, u faces 270, end 2 =>", _battles.FindOwner);
        var view = Begin(world, row, speed: 1);
        TestBattle battle = new(view.Runner);
        var unit = view.GameViews.GetAllUnitViews().First(it => it.GetVisualElement("Turret") != null);
        var farthest = 0f;
        foreach (var action in row.Test.Actions)
        {
            battle.Run(action);
            Assert.True(Wait(world, () =>
            {
                // Keeps the widest turn of any frame, since the turret is to be back in place at
                // the end.
                farthest = MathF.Max(farthest, Aside());
                return view.GameViews.IsUpToDate;
            }));
        }
        // A turn by an angle has W = cos(angle / 2), so 0.03 asks for a turn of about 28 degrees
        // at some moment, while the 0.001 below allows about 5 degrees at the end.
        Assert.InRange(farthest, 0.03f, 1);
        Assert.InRange(Aside(), 0, 0.001f);

        // Zero means straight ahead, as a rotation that turns nothing has W = 1. The absolute
        // value is needed because a quaternion and its negative are the same rotation. A missing
        // element counts as straight.
        float Aside() => unit.GetVisualElement("TurretParent")?.Transform.LocalRotation is { } turn ? 1 - MathF.Abs(turn.W) : 0;
    }

    [Fact]
    public void UnitsLookWhereTheyAreTold()
    {
        using var world = GameWorld.Open();
        AbilityRow row = new("NormalAttack: u 3/4, A 4/4 | u faces 90, u faces A, A shows Attack=70, A => A hurt", _battles.FindOwner);
        var view = Begin(world, row, speed: 1);
        TestBattle battle = new(view.Runner!);
        var (unit, other) = (view.GameViews.GetActor(battle.GetUnitAt(row.Test.Actions[0].From!)!.Id)!, view.GameViews.GetActor(battle.GetUnitAt(row.Test.Actions[1].To!)!.Id)!);
        // No step of the world follows, so the unit must have turned by the time Run returns.
        // Facing 90 means that its forward axis, Z, points along X.
        battle.Run(row.Test.Actions[0], view.GameViews);
        Assert.InRange(Vector3.Distance(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, unit.Transform.LocalRotation)), 0, 0.01f);
        battle.Run(row.Test.Actions[1], view.GameViews);
        // Height is left out of the direction, and a product of at least 0.99 allows an error of
        // about 8 degrees.
        Assert.InRange(Vector3.Dot(unit.Transform.Forward, Vector3.Normalize((other.Position - unit.Position) with { Y = 0 })), 0.99f, 1.01f);
        // Read before the last action, because that action may change only what is shown: the view
        // must say 70 while the statistic stays as it was.
        var strength = battle.GetUnitAt(row.Test.Actions[2].UnitAt!)!.GetStat(StatType.Attack, StatPart.Current);
        battle.Run(row.Test.Actions[2], view.GameViews);
        Assert.Equal((70, strength), (other.DamageModification, battle.GetUnitAt(row.Test.Actions[2].UnitAt!)!.GetStat(StatType.Attack, StatPart.Current)));
    }

    /// <summary>
    /// Reads the rows from disk at each call. A name without a row gives null, and the test then
    /// fails at its first use of the row.
    /// </summary>
    private static AbilityRow Find(string ability) => AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), _battles.FindOwner).Find(it => it.Name == ability)!;

    private static KalnMainView Begin(World world, AbilityRow row, float speed)
    {
        // With autoPlay off, the battle moves only by the actions a test runs. The runner may not
        // be there in the first frames, so the condition below allows for null.
        var view = BattleScene.Open(row.CreateBattle(_battles), AbilityRow.Seed, speed, autoPlay: false);
        Assert.True(Wait(world, () => view.Runner?.Match.GetState()?.IsMatchRunning() == true && view.GameViews.IsUpToDate), "the battle does not begin");
        return view;
    }

    /// <summary>
    /// Steps before it asks, so the condition is never judged on the state before the call, and at
    /// least one frame always passes. It returns false when the time is up and leaves the failing
    /// to the caller.
    /// </summary>
    private static bool Wait(World world, Func<bool> isOver)
    {
        for (var frame = 0; frame < MostFrames; frame++)
        {
            world.Step(Step);
            if (isOver()) return true;
        }
        return false;
    }

    /// <summary>What no level makes better has but one, whatever the table of costs goes on with.</summary>
    [Theory]
    [InlineData("vuoYsmere", "SplitInTwo")]
    [InlineData("vharrPustrak", "BioMinefield")]
    [InlineData("vharrPustrak", "SporeMineLauncher")]
    [InlineData("mirelAmarielle", null)]
    public void AnAbilityRisesOnlyWhereItGrows(string unitId, string? fixedAbility)
    {
        var units = new LocalPlayer(_content, null).Progression.UnitProgression;
        // Both abilities of the unit are taken at level 1. With a name given, only that one is
        // checked, and Single also fails if the unit does not have it exactly once.
        List<KalnMeta.UnitAbility> abilities = [units.GetAbility(unitId, true, new(1)), units.GetAbility(unitId, false, new(1))];
        if (fixedAbility == null) Assert.All(abilities, ability => Assert.True(ability.HasNextLevel));
        else Assert.False(abilities.Single(ability => ability.Id == fixedAbility).HasNextLevel);
    }
}
