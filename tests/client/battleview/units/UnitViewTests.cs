/*
 * Drives unit views, and the step handlers, effects and ability visuals that act on them, on a
 * board of three by three tiles. The constructor builds the world, the board, a pool and a squad
 * of four with 100 health, and waits until it is idle; xUnit does this anew for each test. Tests
 * then send messages made by Step, let time pass with Frame or RunUntil, and look at the views.
 * ShowEffect and Show prepare visuals without beginning them, so that a test decides what happens
 * when. What the catalogue and SoundPlayer keep is static and outlives a test.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnClient.Boards;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>One unit on a small board, driven as the stream drives it.</summary>
public sealed partial class UnitViewTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly KalnBoardView _board;
    private readonly UnitView _unit;
    /// <summary>
    /// Records what the unit asks of the state machine; the numbers over its head are read from
    /// these calls.
    /// </summary>
    private readonly Fake<IStateMachineActions> _actions = Fake<IStateMachineActions>.New();
    /// <summary>
    /// Both factories are set in the constructor because they need its pool, camera, setup and
    /// model.
    /// </summary>
    private readonly Func<MachineView> _createMachine;
    private readonly Func<int, UnitView> _createUnit;
    /// <summary>
    /// The views answer GetAllUnitViews with this list at the moment of the call, so a test can add
    /// units after they are made. It starts empty: even _unit is missing until a test adds it.
    /// </summary>
    private readonly List<UnitView> _all = [];

    public UnitViewTests()
    {
        ArtFamilies.Define();
        // Columns and rows run from 0 to 2, and these are the limits for Tile.
        BattleConfigBoardConfiguration board = new()
        {
            Id = "test", Width = 3, Height = 3,
            Tiles = [.. Enumerable.Range(0, 3).Select(_ => new BoardTilesConfiguration { Tile = [.. Enumerable.Range(0, 3).Select(_ => new BoardTileConfiguration { TileId = "Grass" })] })],
        };
        var (visuals, setup) = (new KalnVisualConfiguration(), new GameViewSetup());
        BoardSetup.Fill(visuals, setup);
        KalnVisuals.Init(visuals, []);
        var camera = new SceneObject("Camera") { Tag = "MainCamera" }.Add<Camera>();
        _board = new(
            BoardSetup.Look(board, Theme.desert), board,
            new(setup, new() { VisualConfiguration = visuals, Tiles = [.. BoardSetup.Tiles([new() { Id = "Grass" }])] }, camera, new ConfirmationCheckmark(visuals), new("Board"), new("Land")));
        _board.LoadTileVisuals();

        WidgetPool widgets = new();
        var bars = new Menu<KalnUnitHudsContainer>(container => container.Init(widgets)).Get()!;
        KalnUnitViewPool pool = new(setup, bars, camera.SceneObject.Add<GameCamera>());
        // Four members whatever the look itself says, to agree with the four that InitUi and the
        // first stats name below.
        var look = UnitArt.Look("Squad") with { Members = 4 };
        var model = UnitArt.Model(look);
        // The factories hand this one model to the pool for every view. It is switched off so that
        // it does not itself stand in the scene as one more figure.
        model.SetActive(false);
        var sounds = SoundPlayer.GetOrCreate();
        var views = Fake<IKalnGameViews>.New().On("GetAllUnitViews", _ => _all).Object;
        // Each unit belongs to player 1 and has an id of the caller's choice. It is neither placed
        // nor given stats here; _unit gets both below, while a second unit needs at least Place
        // before it can stand in anybody's way.
        _createUnit = id =>
        {
            UnitView unit = new(
                pool, null!, camera, setup, sounds, new(null!, null!, sounds), 1, _actions.Object, Answers.Create<IConfirmationCheckmark>(), widgets,
                views, Answers.Create<IMatchView>(), false, EntityId.NO_ENTITY, false);
            unit.Create(new() { unitId = "Squad" }, "Squad", pool.Get(model, 0, "Squad"), default, TeamId.Team1_Default);
            unit.Init(default, true, (EntityId)1, (EntityId)id, "Squad", Answers.Create<IVisualBattleQuery>(), Answers.Create<IVisualUnitQuery>());
            return unit;
        };
        // The id is fixed at 8, so a test that needs a machine and a second unit at once has to
        // give the unit another id.
        _createMachine = () =>
        {
            MachineView machine = new(
                pool, null!, camera, setup, sounds, new(null!, null!, sounds), 1, _actions.Object, Answers.Create<IConfirmationCheckmark>(), widgets,
                Answers.Create<IKalnGameViews>(), Answers.Create<IMatchView>(), false, EntityId.NO_ENTITY, MachineOfWarPosition.Top, false);
            machine.Create(new() { unitId = "Squad" }, "Squad", pool.Get(model, 0, "Squad"), default, TeamId.Team1_Default);
            machine.Init(default, true, (EntityId)1, (EntityId)8, "Squad", Answers.Create<IVisualBattleQuery>(), Answers.Create<IVisualUnitQuery>());
            return machine;
        };
        // Step addresses its messages to 7, so this id and the one there have to stay equal.
        _unit = _createUnit(7);
        _unit.InitUi(4);
        // The start from which the numbers in the tests are reckoned: 100 of 100 health and 4 of 4
        // members. A hit that names 60 as remaining health therefore costs 40.
        _unit.UpdateStats(Tags((TagKey.UnitStats_MaxHealth, 100), (TagKey.UnitStats_RemainingHealth, 100), (TagKey.UnitStats_MaxMembers, 4), (TagKey.UnitStats_InitAliveMembers, 4)));
        _unit.Place([Tile(0, 0)], 0);
        _unit.InitState();
        // Tests that compare states or count arrivals rely on beginning with an idle unit.
        RunUntil(() => _unit.State == UnitState.Idle);
    }

    /// <summary>
    /// xUnit calls this after each test, so no scene is left to the next one.
    /// </summary>
    public void Dispose() => _world.Dispose();

    /// <summary>Whichever way a unit turns, idle or in a hurry, its figure never shows the player its back. The unit itself keeps its direction, on which effects depend.</summary>
    [Theory]
    [InlineData(540, 960, 0)]
    [InlineData(960, 540, 90)]
    public void NeverShowsItsBack(int width, int height, float toPlayer)
    {
        Display.Size = new(width, height);
        // The direction from the board towards the player: -Z on the upright display, and +Z
        // turned by a quarter on the wide one.
        var player = Vector3.Transform(toPlayer == 0 ? -Vector3.UnitZ : Vector3.UnitZ, Turn.About(Vector3.UnitY, toPlayer));
        foreach (var isMoving in new[] { false, true })
        {
            _unit.Animator!.Set("Move", isMoving);
            // The order matters as much as the angles: 0 to 180 and 30 to 210 are half turns,
            // while 265 and 275 lie close together on either side of 270.
            foreach (var degrees in new[] { 0, 180, 30, 210, 90, 270, 265, 275, 150 })
            {
                _unit.SetRotation(degrees);
                for (var frame = 0; frame < 20; frame++)
                {
                    _world.Step(1 / 30f);
                    // Checked in each frame, so the figure may not show its back in the middle of
                    // a turn either. Exactly 90 degrees, seen from the side, is allowed.
                    Assert.InRange(MathF.Abs(player.AngleTo(_unit.ObjectTransform.Forward)), 0, 90);
                }
                // ObjectTransform is the figure and may deviate; Transform is the unit, which has
                // to point where SetRotation said, to within 0.1 degrees.
                Assert.Equal(0, Vector3.Transform(Vector3.UnitZ, Turn.About(Vector3.UnitY, degrees)).AngleTo(_unit.Transform.Forward), 0.1f);
            }
        }
    }

    /// <summary>One sign stands beside the head, the other around the body, whatever came first.</summary>
    [Theory]
    [InlineData(EffectType.Taunted_OnlySpecificTargets, EffectType.Stunned, EffectType.Bleeding, EffectType.Pinned)]
    [InlineData(EffectType.Pinned, EffectType.Bleeding, EffectType.Stunned, EffectType.Taunted_OnlySpecificTargets)]
    public void TheMostUrgentOfWhatLastsIsSeen(params EffectType[] effects)
    {
        // The ids rise in the order of arrival, so if the first or the last one simply won, the
        // two cases would give different signs.
        foreach (var (i, effect) in effects.Index()) _unit.AddEffect((EntityId)(100 + i), effect, remainingTurns: 2);
        Assert.Equal([State.Stunned, State.Bound], new UnitStates().FindWanted(_unit).Select(it => it?.State));
    }

    /// <summary>Whatever it has had from the beginning is no news.</summary>
    [Theory, InlineData(EffectType.HeroicRage_ExtraDmg, State.Raging), InlineData(EffectType.Kaln_Concealed, State.Hidden), InlineData(EffectType.PowerTrip_FullHealth, null)]
    public void WhatAUnitBringsItselfToIsSeenIfItComesAndGoes(EffectType effect, State? state)
    {
        _unit.AddEffect((EntityId)31, effect);
        // Making the unit its own source has to come after AddEffect, which creates the entry. A
        // fresh UnitStates then judges the effect; places without a sign are null and are skipped.
        _unit.Effects[(EntityId)31].SourceUnit = _unit;
        Assert.Equal(state, new UnitStates().FindWanted(_unit).FirstOrDefault(it => it != null)?.State);
    }

    [Fact]
    public void WalksToWhereItAlreadyCountsAsStanding()
    {
        var arrivals = 0;
        // In each path the last stop carries true and any stop before it false. Here the way leads
        // over (1, 0) to (1, 1).
        _unit.Move([new([Tile(1, 0)], false), new([Tile(1, 1)], true)], () => arrivals++, true);
        _world.Step(1 / 30f);
        // After a single frame the goal already holds id 7 and the start is free, although the
        // callback has not come and the figure is still on its way.
        Assert.Equal(((EntityId)7, EntityId.NO_ENTITY), (Tile(1, 1).GetUnitId(), Tile(0, 0).GetUnitId()));
        Assert.Equal(0, arrivals);
        RunUntil(() => _unit.State == UnitState.Idle);
        // Neither the stop in between nor the end of the walk may call back a second time.
        Assert.Equal(1, arrivals);
        Assert.True(_unit.IsCurrentlyPositionedOnTiles([Tile(1, 1)]));
    }

    /// <summary>Both figures are seen whole while one walks over the other's tile, and stand where they belong afterwards.</summary>
    [Fact]
    public void WhoWalksPastAFriendDoesNotWalkThroughHim()
    {
        // The friend stands on (0, 1), halfway between the start at (0, 0) and the goal at (0, 2).
        var friend = _createUnit(8);
        friend.Place([Tile(0, 1)], 0);
        // Has to come before the walk: the unit learns of others through GetAllUnitViews, and with
        // an empty list there would be nobody to avoid.
        _all.AddRange([_unit, friend]);
        _unit.Move([new([Tile(0, 1)], false), new([Tile(0, 2)], true)], null, true);
        var (nearest, place) = (float.MaxValue, friend.Position);
        RunUntil(() =>
        {
            // Frame calls FixedUpdate on the unit but not Update, so this test calls it itself.
            _unit.Update();
            nearest = MathF.Min(nearest, Vector3.Distance(Figure(_unit), Figure(friend)));
            return _unit.State == UnitState.Idle;
        });
        // Half a tile is the least that keeps the figures apart. The upper limit shows that the
        // walker did come past the friend and was not led far around him.
        Assert.InRange(nearest, 0.5f * AUnitView.ONE_TILE_DISTANCE, AUnitView.ONE_TILE_DISTANCE);
        // One more second, in which whoever stepped aside can step back; afterwards neither figure
        // may be displaced from its unit.
        for (var i = 0; i < 30; i++) Frame();
        Assert.Equal((place, default, default), (friend.Position, friend.PooledView.Recoil.Figures[0].Stepped, _unit.PooledView.Recoil.Figures[0].Stepped));

        // Where the first figure is really seen: the unit's position and the step aside added
        // together. The position alone would run straight through the friend.
        static Vector3 Figure(UnitView unit) => unit.Position + unit.PooledView.Recoil.Figures[0].Stepped;
    }

    [Fact]
    public void WhoNeedsSeveralTilesStandsInTheirMiddle()
    {
        // Three tiles around a corner: with columns 0, 1 and 0 the middle lies a third of a tile
        // from column 0. Placing and walking have to come to the same rule, so both are tried.
        AssertStandsAmid(feet => _unit.Place(feet, 0), [Tile(0, 0), Tile(1, 0), Tile(0, 1)]);
        AssertStandsAmid(feet => _unit.Move([new(feet, true)], () => { }, true), [Tile(1, 1), Tile(2, 1), Tile(1, 2)]);

        void AssertStandsAmid(Action<List<TileView>> go, List<TileView> feet)
        {
            go(feet);
            RunUntil(() => _unit.State == UnitState.Idle);
            Assert.Equal((feet.Average(tile => tile.Position.X), feet.Average(tile => tile.Position.Z)), (_unit.Position.X, _unit.Position.Z));
        }
    }

    [Theory, InlineData(EffectType.Marked, 1), InlineData(EffectType.SeekerMissileFrequencyLock_Target, 1), InlineData(EffectType.Hypermorph, 0)]
    public void HarmWithoutAnIconIsExplainedAmongWhatMakesWeaker(EffectType effect, int count)
    {
        // Id 31 is arbitrary. The two marks have to be counted among the generic debuffs, whereas
        // Hypermorph must not appear there.
        _unit.AddEffect((EntityId)31, effect, remainingTurns: 2);
        Assert.Equal(count, _unit.GenericDebuffEffects.Count);
    }

    [Fact]
    public void AnEffectThatIsLostBeforeItIsReceivedDoesNotStay()
    {
        // The loss is told before the effect is known. The unit has to remember id 31 and discard
        // it on arrival, while 32, of the same type, stays: what counts is the id and not the
        // type.
        _unit.RemoveEffect((EntityId)31);
        _unit.AddEffect((EntityId)31, EffectType.Hypermorph);
        _unit.AddEffect((EntityId)32, EffectType.Hypermorph);
        Assert.Equal([(EntityId)32], _unit.Effects.Keys);
    }

    [Fact]
    public void WhoIsRevivedWalksAgain()
    {
        _unit.PlayDead();
        // Puts the animator where a body is already gone, so that the revival has to bring it back
        // from there and not merely from lying dead.
        _unit.PooledView.animator!.Play("Removed");
        RunUntil(() => _unit.State == UnitState.Dead);
        _unit.PlayPreventDying();
        RunUntil(() => _unit.State == UnitState.Idle);
        var arrivals = 0;
        _unit.Move([new([Tile(1, 1)], true)], () => arrivals++, true);
        RunUntil(() => arrivals == 1);
        Assert.True(_unit.IsCurrentlyPositionedOnTiles([Tile(1, 1)]));
    }

    /// <summary>Whatever waits for the walk would wait for ever.</summary>
    [Fact]
    public void WhoLiesDeadEndsAWalkAtOnce()
    {
        _unit.SetDead();
        var arrivals = 0;
        // No frame passes between the call and the check, so the callback has to come from within
        // Move itself. The unit stays dead.
        _unit.Move([new([Tile(1, 1)], true)], () => arrivals++, true);
        Assert.Equal((1, UnitState.Dead), (arrivals, _unit.State));
    }

    /// <summary>The battle goes on when they stand on their tile.</summary>
    [Theory, InlineData(SpawnSource.Drafting, "unitDeploy"), InlineData(SpawnSource.Ability, null)]
    public void NewcomersAreWaitedForAndThoseWhomThePlayerChoseAreHeard(SpawnSource source, string? sound)
    {
        // The sounds have to be loaded first, or "unitDeploy" could not be found playing in either
        // case.
        LoadSounds("battle");
        Action<AUnitView?>? arrive = null;
        // Stands in for the arrival of a unit: it keeps the callback, argument 5, for later and
        // fills argument 6 with the unit. The test thus decides when the newcomer stands on its
        // tile.
        var views = Fake<IKalnGameViews>.New().On("AddUnit", arguments =>
        {
            (arrive, arguments[6]) = ((Action<AUnitView?>?)arguments[5], _unit);
            return _unit;
        });
        var finished = 0;
        new AddUnitStepHandler(views.Object, null, null, Fake<IKalnGameHud>.New().Object).Execute(Step((TagKey.Unit_Owner_Id, 1), (TagKey.Unit_SpawnSource, (int)source)), _ => finished++);
        Frame();
        // One frame later the handler is still waiting. The sound plays for somebody drafted and
        // not for somebody whom an ability called.
        Assert.Equal((0, sound != null), (finished, SoundPlayer.Instance!.Get<WwiseSoundManager>()!.IsEventPlaying("unitDeploy")));
        // The arrival ends the step at once, without another frame.
        arrive!(_unit);
        Assert.Equal(1, finished);
    }

    /// <summary>Whoever is hit turns to the attacker, and what shields them is struck from there.</summary>
    [Fact]
    public void EachBlowComesFromWhereTheAttackerStands()
    {
        var machine = _createMachine();
        var views = Fake<IKalnGameViews>.New().On("GetMachineView", arguments => Equals(arguments[0], machine.Id) ? machine : null).On("GetUnitView", arguments => Equals(arguments[0], _unit.Id) ? _unit : null);
        // These handlers are given no more than a logger and the views; a handler that needs
        // anything else would meet null here.
        StepHandlerFactory steps = new(Fake<IKalnLogger>.New().Object, null!, null!, views.Object, null!, null!, null!, null, null, null!, null!, null!);
        List<(AUnitView, Vector3?)> hits = [];
        foreach (var view in (AUnitView[])[machine, _unit]) view.RegisterOnHit((it, from) => hits.Add((it, from)));
        foreach (var (type, whom) in ((StepType, EntityId)[])[(StepType.MachineHit, machine.Id), (StepType.UnitDamaged, _unit.Id)])
        {
            StepMessage blow = new(null, whom, type, Tags((TagKey.Attack_WasMachineDamaged, 1), (TagKey.UnitStats_RemainingHealth, 90)));
            // The blow finds its attacker through the groups around it: the inner one names who is
            // struck, the outer one, an ability, names _unit. The result is not used, since
            // building the groups is what ties the message to them.
            _ = new GroupMessage(null, _unit.Id, GroupType.Ability_Power, "", null, [new GroupMessage(null, whom, GroupType.None, "", null, [blow])]);
            steps.CreateQueueableHandler(type).Execute(blow, null);
        }
        // Both blows come from where _unit stands, even the one that strikes _unit itself, because
        // it is the attacker in both groups.
        Assert.Equal([(machine, _unit.Position), (_unit, _unit.Position)], hits);
        Assert.True(machine.IsDamaged);
    }

    /// <summary>Whoever gains nothing by a cover is not told of it.</summary>
    [Theory, InlineData(TriggeredAbilityType.LightCover, null, true), InlineData(TriggeredAbilityType.LightCover, UnitTrait.Mounted, false), InlineData(TriggeredAbilityType.Trench, UnitTrait.Mounted, true),
     InlineData(TriggeredAbilityType.Trench, UnitTrait.Vehicle, false), InlineData(TriggeredAbilityType.FirstAidHeal, UnitTrait.Mounted, true), InlineData(TriggeredAbilityType.FirstAidHeal, UnitTrait.Mechanical, false)]
    public void GroundIsExplainedToWhomItConcerns(TriggeredAbilityType ability, UnitTrait? trait, bool isTold)
    {
        // Without a trait the unit is ordinary infantry as far as cover is concerned, which is the
        // first case.
        if (trait is { } own) _unit.Traits.Add(own);
        // The tile stands apart from the board; the ability of its ground and its hint are what
        // the question is about.
        TileView tile = new(
            new(default, 0, 0, 0, 0, 0), new(new("Model"), new("Collider"), null, []), new() { Configuration = new() { Id = "Shrub", TriggeredAbilities = [ability] }, FlyoutTextIfUnitStepsOn = new("Hint") }, Theme.desert, new(), null!, null!);
        Assert.Equal(isTold, tile.ShouldShowFlyoutIfSteppedOn(_unit));
    }

    /// <summary>The panel shows more than values: whoever reads there while others act would miss it.</summary>
    [Fact]
    public void WhoeverReadsAboutItSeesWhateverChanges()
    {
        var (told, listener) = (0, Fake<IVisualUnitDataChangeListener>.New());
        listener.On("OnStatsChanged", _ => told++);
        _unit.RegisterStatChangeListener(listener.Object);
        StepHandlerFactory steps = new(
            Fake<IKalnLogger>.New().Object, null!, null!, Fake<IKalnGameViews>.New().On("GetActor", _ => _unit).Object, null!, null!, null!, null, null, null!, null!, null!);
        // The order counts: level and turns are changed while effect 31 is there, and it is
        // removed after that. Each change is followed by one Update and has to be told exactly
        // once, neither missed nor repeated.
        foreach (var change in (Action[])[
            () => _unit.AddEffect((EntityId)31, EffectType.Hypermorph), () => _unit.UpdateEffectLevel((EntityId)31, 1, 2), () => _unit.UpdateEffectTurns((EntityId)31, 1), () => _unit.RemoveEffect((EntityId)31),
            () => _unit.UpdateStats(Tags((TagKey.UnitStats_AddTrait, (int)UnitTrait.Flying))), () => _unit.ChangeOwner((EntityId)2, false),
            () => steps.CreateQueueableHandler(StepType.ChangeAbility).Execute(Step((TagKey.UnitStats_ActiveAbility_Id, (int)ActiveAbilityType.HolyBolt), (TagKey.UnitStats_ActiveAbility_CanStillBeUsed, 0)), null)])
        {
            told = 0;
            change();
            _unit.Update();
            // The counter is set back before each change, so a second message for the same one
            // fails here.
            Assert.Equal(1, told);
        }
    }

    [Fact]
    public void TheBarKnowsOfHealthThatIsAddedToTheMost()
    {
        // Four sections share 100 health, and all are full.
        Assert.Equal("1 1 1 1", Fills());
        _unit.UpdateStats(Tags((TagKey.UnitStats_MaxHealth, 200)));
        // The health stays at 100 while the most rises to 200, so half the bar is filled: the two
        // sections on the left are full, and the others show 0.03 and not nothing.
        Assert.Equal("1 1 0.03 0.03", Fills());

        // Sections are sorted by where they stand, so the text reads from left to right whatever
        // the order of the children.
        string Fills() => string.Join(' ', _unit.Hud.Value!.GetInChildren<HealthBarWithPredictionSection>().Where(it => it.SceneObject.ActiveInHierarchy).OrderBy(it => it.RectTransform.AnchoredPosition.X).Select(it => $"{it._foregroundBar.RectTransform.AnchorMax.X:0.##}"));
    }

    /// <summary>Several blows and what heals between them are one number over the head, for which nothing of an earlier one counts.</summary>
    [Fact]
    public void OneNumberTellsWhatIsLeftOfBlowsAndHealing()
    {
        // From 100 the first blow leaves 60 and healing brings 75, which is a loss of 25. From 75
        // the second leaves 65 and healing brings 70, a loss of 5. If the first sum were kept, the
        // second number would be 30.
        foreach (var (hit, healed) in (ReadOnlySpan<(int, int)>)[(60, 75), (65, 70)])
        {
            _unit.GetHit(Step((TagKey.UnitStats_RemainingHealth, hit)), true, true, false);
            _unit.Heal(Step((TagKey.UnitStats_RemainingHealth, healed)), true, false, false, 0);
            // Closes one sum and lets it be shown; whatever follows belongs to the next number.
            _unit.DequeueFlyouts();
        }
        Assert.Equal([25, 5], _actions.Calls.Where(call => call.Operation == "FlyoutHpAndArmorAndShieldChange").Select(call => call.Arguments[0]));
    }

    [Fact]
    public void LateNewsNeitherHealsByAHitNorHurtsByHealing()
    {
        // These steps all carry number 0, so none is known to be later than another and the kind
        // of step has to decide. A hit that names 70 after 40 would be healing and is passed over.
        Hit((TagKey.UnitStats_RemainingHealth, 40));
        Hit((TagKey.UnitStats_RemainingHealth, 70));
        Assert.Equal(40, _unit.Health);
        // The same the other way round: healing raises 40 to 60, and the 50 after it would be a
        // wound, so 60 stays.
        _unit.Heal(Step((TagKey.UnitStats_RemainingHealth, 60)), false, false, false, 0);
        _unit.Heal(Step((TagKey.UnitStats_RemainingHealth, 50)), false, false, false, 0);
        Assert.Equal(60, _unit.Health);
    }

    [Fact]
    public void VisualsKeepNumbersWithAUnitAndHearFromItsClips()
    {
        _unit.SetVisualStat(VisualUnitStat.RapidShotIndex, 2);
        // A number that was never set reads as 0.
        Assert.Equal((2, 0), (_unit.GetVisualStat(VisualUnitStat.RapidShotIndex), _unit.GetVisualStat(VisualUnitStat.HeadClaimerActivations)));
        // One alive of the four that the unit has at most leaves three dead.
        _unit.UpdateStats(Tags((TagKey.UnitStats_InitAliveMembers, 1)));
        Assert.Equal(3, _unit.GetNumDeadMembers());
        var members = _unit.PooledView.UnitMembers;
        Assert.Equal(1, members!.GetMemberIndex(members.GetMember(1)!));

        List<string> heard = [];
        (_unit.AnimationEventReceiver.OnAnimationFinished, _unit.AnimationEventReceiver.OnDeathAnimationFinished) = (() => heard.Add("end"), () => heard.Add("death"));
        // A finished death goes to its own callback and to no other; any other clip that is tried
        // here ends in the general one.
        _unit.AnimationEventReceiver.Animation_Finished("Death");
        _unit.AnimationEventReceiver.Animation_Finished("Hit");
        Assert.Equal(["death", "end"], heard);
        // With the timeline prevented, a request to start it must have no effect, whichever way
        // the attack begins.
        _unit.SetPreventAttackTimeline(true);
        _unit.StartAttack(startTimeline: true);
        _unit.StartThirdAbility(startTimeline: true);
        Assert.False(_unit.IsPlayingTimeline(UnitTimelines.Type.NormalAttack));
    }

    /// <summary>Each time, it stays for as long as the first time.</summary>
    [Fact]
    public void ASpotlightGoesBackByItself()
    {
        GameViewSetup setup = new();
        BoardSetup.Fill(new(), setup);
        WidgetPool pool = new();
        var light = pool.GetInstance(GuiId.GameHud, setup.UnitSpotlightPrefab!, null);
        light.Show(_unit.Position);
        // The spotlight lasts longer than 1.5 seconds and less than about 2.1. Shown again here,
        // it is still there 3 seconds after the first call, which it would not be if its time did
        // not start anew.
        Wait(1.5f);
        light.Show(Tile(2, 2).Position);
        // An effect that has played out has to be set going again, since the same object is used
        // twice.
        Assert.True(light.GetInChildren<ParticleSystem>() is { Length: > 0 } particles && Array.TrueForAll(particles, it => it.Playing));
        Wait(1.5f);
        Assert.Equal((true, Tile(2, 2).Position), (light.SceneObject.ActiveInHierarchy, light.Transform.Position));
        Wait(0.6f);
        Assert.False(light.SceneObject.ActiveInHierarchy);
        // Being switched off is not enough: it must have gone back to the pool, which hands out
        // the same object again.
        Assert.Same(light, pool.GetInstance(GuiId.GameHud, setup.UnitSpotlightPrefab!, null));

        void Wait(float seconds)
        {
            // Takes off the length of each frame after it has passed; at 1/30 second 1.5 seconds
            // are about 45 frames.
            for (var left = seconds; left > 0; left -= Clock.Delta) Frame();
        }
    }

    [Fact]
    public void ABrokenTimelineCountsAsNone()
    {
        var timelines = new SceneObject("Model").Add<UnitTimelines>();
        // The entry has a type and nothing to play. Asking for it, playing it and stopping it have
        // to pass without an exception.
        timelines.Timelines = [new() { Type = UnitTimelines.Type.Death }];
        timelines.Init("Squad");
        timelines.PlayTimeline(UnitTimelines.Type.Death);
        timelines.StopTimeline(UnitTimelines.Type.Death);
        Assert.Equal((false, false), (timelines.HasTimeline(UnitTimelines.Type.Death), timelines.IsPlaying(UnitTimelines.Type.Death)));
    }

    /// <summary>Told were, in this order: a blow, a new shield, healing, and another blow.</summary>
    [Fact]
    public void WhatWasToldLastCountsWhateverIsShownLast()
    {
        // The numbers give the order in which things were told, 1 to 4, while the calls come as 1,
        // 4, 3, 2. The blow with number 4 is the last word on health, 65, and on shield, 10; the
        // healing to 80 and the shield of 30 are older and must not overwrite it.
        _unit.GetHit(Step(1, (TagKey.UnitStats_RemainingHealth, 50)), false, true, false);
        _unit.GetHit(Step(4, (TagKey.UnitStats_RemainingHealth, 65), (TagKey.UnitStats_RemainingShield, 10)), false, true, false);
        _unit.Heal(Step(3, (TagKey.UnitStats_RemainingHealth, 80)), false, false, false, 0);
        _unit.UpdateStats(Tags((TagKey.UnitStats_MaxShield, 30), (TagKey.UnitStats_RemainingShield, 30)), 2);
        Assert.Equal((65, 10), (_unit.Health, _unit.Shield));
    }

    /// <summary>On another tile, so that nothing but the effect changes there.</summary>
    [Fact]
    public void WhatSeveralGiveIsSeenUntilTheLastOneIsGone()
    {
        var tile = Tile(2, 2);
        tile.Id = (EntityId)20;
        var views = Fake<IKalnGameViews>.New().On("GetTileView", arguments => Equals(arguments[0], tile.Id) ? tile : null)
            .On("GetUnitView", arguments => Equals(arguments[0], _unit.Id) ? _unit : null);
        // The catalogue hands out one object for all, so a copy is taken before it is tied to this
        // tile.
        var visuals = EngineObject.Clone(AbilityVisualsCatalog.Get(EffectType.TimeFlux_Revive, ""));
        visuals.Init(
            views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, null!, new()), null!, new SceneObject("Host").Add<CallbackGameObject>(), tile.Id, null!, null!, null!);
        var ends = 0;
        // The effect is reported as received at once, but its sign comes later. That is what makes
        // the next case possible, a loss before anything has appeared.
        Receive(1);
        Assert.Equal((1, 0), (ends, Signs()));
        Lose(1);
        Wait();
        Assert.Equal(0, Signs());       // lost before it came
        Receive(2);
        Wait();
        Receive(3);
        Wait();
        Assert.Equal(2, Signs());       // the ghost, and what flows from there
        // Effect 3 still holds the signs, so there are two as before. With one sign for each
        // effect there would have been more before and fewer now.
        Lose(2);
        Wait();
        Assert.Equal(2, Signs());
        Lose(3);
        Wait();
        // Three received and three lost make six callbacks, each exactly once.
        Assert.Equal((0, 6), (Signs(), ends));

        void Receive(int effect)
        {
            // The tile has to know of the effect before the visuals are told, and to have
            // forgotten it before they are told of the loss. They can then see on the tile whether
            // another of its kind is left.
            tile.AddEffect((EntityId)effect, EffectType.TimeFlux_Revive);
            visuals.ReceiveEffect(Step((TagKey.Effect_Id, effect), (TagKey.Effect_SourceId, (int)_unit.Id)), _ => ends++);
        }

        void Lose(int effect)
        {
            tile.RemoveEffect((EntityId)effect);
            visuals.LoseEffect(Step((TagKey.Effect_Id, effect)), _ => ends++);
        }

        void Wait()
        {
            // Three seconds, long enough for signs to come or to fade. The unit is not concerned,
            // so the world alone is stepped.
            for (var frame = 0; frame < 90; frame++) _world.Step(1 / 30f);
        }

        // Counts objects that can fade and that have " of " in their name, in the whole scene;
        // other things that fade are left out by the name.
        static int Signs() => SceneObject.FindAll<FadeObjectFadeOverTime>().Count(sign => sign.SceneObject.Name.Contains(" of "));
    }

    /// <summary>Found by what the class says that it shows; what it shows stays until somebody removes it.</summary>
    [Fact]
    public void SignsOfEffectsDoNotEndByThemselves()
    {
        var visuals = Assert.IsType<WeakerRearArmourOwnerEffectVisuals>(AbilityVisualsCatalog.Get(EffectType.WeakerRearArmourOwner, "Squad"));
        // An EffectEnd would take the sign away after a time, although the effect lasts.
        Assert.All(new[] { visuals.TileEffect, visuals.BorderTileEffect }, sign => Assert.Null(sign.Get<EffectEnd>()));
    }

    /// <summary>By what the painter heeds: a body has no transparent colour.</summary>
    [Fact]
    public void WhereSomebodyIsWeakPulsesWhileAnybodyIsLookedAt()
    {
        // The tile carries its own effect, of the type that marks the weak side, besides the one
        // of the unit. Both are needed: the visuals look through the tiles handed to ShowEffect.
        Tile(1, 0).AddEffect((EntityId)30, EffectType.WeakerRearArmourTile);
        var visuals = (WeakerRearArmourOwnerEffectVisuals)ShowEffect(EffectType.WeakerRearArmourOwner, Tile(1, 0));
        visuals.Highlight(_unit);
        var icon = Assert.Single(SceneObject.FindAll<PropMotion>()).GetInChildren<Renderer>()[0];
        List<float> seen = [];
        // In 45 frames, one and a half seconds, the value has to go low and high at least once. It
        // is read from the renderer's block under "_Alpha".
        for (var i = 0; i < 45; i++)
        {
            Frame();
            seen.Add((float)icon.Block[Shader.Id("_Alpha")]);
        }
        Assert.True(seen.Min() < 0.5f && seen.Max() > 0.9f, $"from {seen.Min()} to {seen.Max()}");
        // After the unit is no longer looked at, one frame is enough for the sign to be gone.
        visuals.UnhighlightUnit(_unit);
        Frame();
        Assert.Empty(SceneObject.FindAll<PropMotion>());
    }

    /// <summary>Visuals are made once for all battles, so what they show must not end with the first.</summary>
    [Fact]
    public void WhatEffectsShowOutlastsTheScene()
    {
        // Goes through each effect type with a look of its own and through the public fields of
        // its visuals. A scene object held there must belong to no scene; fields that are null or
        // hold something else pass.
        foreach (var visuals in Enum.GetValues<EffectType>().Where(AbilityVisualsCatalog.HasOwnLook).Select(type => AbilityVisualsCatalog.Get(type, "Squad")))
            foreach (var field in visuals.GetType().GetFields())
                Assert.True((field.GetValue(visuals) as SceneObject)?.Scene == null, $"{visuals.GetType().Name}.{field.Name}");
    }

    [Fact]
    public void WhoWaitsBesideTheBoardAppearsOnArrival()
    {
        // Unit and bar are hidden by two separate calls, as they fade separately. Both have to be
        // at 0 before the arrival, or their return would prove nothing.
        _unit.PlayTemporaryFade(null, 0.01f);
        _unit.Hud.Value!.HideHealthAndArmorBar(1);
        for (var i = 0; i < 30; i++) Frame();
        Assert.Equal((0f, 0f), (_unit.GetFadeEffect()!.AlphaAmount, _unit.Hud.Value.healthAndArmorCanvasGroup.Alpha));
        var ends = 0;
        // No ReceiveEffect comes before: the arrival has to show the unit even if these visuals
        // did not hide it.
        ShowEffect(EffectType.FlarretsStrike_TeleportingIn).DeactivateEffect(Step(), _ => ends++);
        for (var i = 0; i < 60; i++) Frame();
        Assert.Equal((1, 1f, 1f), (ends, _unit.GetFadeEffect()!.AlphaAmount, _unit.Hud.Value.healthAndArmorCanvasGroup.Alpha));
    }

    [Fact]
    public void WhoWaitsUnderACloakThrowsItOffWhereHeStands()
    {
        // The cloak is what sets this arrival apart; without it the unit would be brought in by a
        // shimmer, as in the test of the shimmer.
        _unit.UpdatePassiveAbility(TriggeredAbilityType.CamoCloak, default, new());
        _unit.Traits.Add(UnitTrait.Flying);
        var (visuals, place, ends) = (ShowEffect(EffectType.TeleportStrike_TeleportingIn), _unit.Position, 0);
        visuals.ReceiveEffect(Step(), _ => ends++);
        for (var i = 0; i < 30; i++) Frame();
        // Under the cloak the unit is at least partly transparent while it waits.
        Assert.True(_unit.GetFadeEffect()!.AlphaAmount < 1);
        visuals.DeactivateEffect(Step(), _ => ends++);
        for (var i = 0; i < 30; i++)
        {
            Frame();
            // Compared in each frame, so that even a short fall from above or a hop would be
            // noticed.
            Assert.Equal(place, _unit.Position);
        }
        Assert.Equal((2, 1f), (ends, _unit.GetFadeEffect()!.AlphaAmount));
    }

    [Fact]
    public void WhoArrivesIsThereWhenTheShimmerHasGone()
    {
        var (visuals, ends) = (ShowEffect(EffectType.TeleportStrike_TeleportingIn), 0);
        visuals.ReceiveEffect(Step(), _ => ends++);
        for (var i = 0; i < 30; i++) Frame();
        // Receiving is over after at most a second, and one shimmer stands where the unit will
        // appear.
        Assert.Equal((1, 1), (ends, SceneObject.FindAll<TeleportEffectFadeControl>().Length));
        visuals.DeactivateEffect(Step(), _ => ends++);
        for (var i = 0; i < 4; i++) Frame();
        // Four frames after the arrival began the unit is in between: already to be seen, and not
        // yet whole. This rules out a figure that jumps into view.
        Assert.True(_unit.GetFadeEffect()!.AlphaAmount is > 0.1f and < 1);
        for (var i = 0; i < 60; i++) Frame();
        // Two more seconds and the unit is whole, the shimmer has left the scene, and each of the
        // two calls has been answered once.
        Assert.Equal((2, 1f, 0), (ends, _unit.GetFadeEffect()!.AlphaAmount, SceneObject.FindAll<TeleportEffectFadeControl>().Length));
    }

    /// <summary>Others have the effect as well, but the falcon is his.</summary>
    [Fact]
    public void AFalconFliesWhileItKeepsWatchForSomebody()
    {
        var visuals = ShowEffect(EffectType.HawkEye_ExtraRange);
        // Select is lazy: each change is made when Assert.Equal reaches it, so the order of the
        // array is the order of events. The falcon is there after activation and neither before
        // nor after.
        var seen = new Action<StepMessage, Action<StepMessage>>[] { visuals.ReceiveEffect, visuals.ActivateEffect, visuals.DeactivateEffect }.Select(change =>
        {
            change(Step(), _ => { });
            Frame();
            return _unit.GetVisualElement("Yzmeth") != null;
        });
        Assert.Equal([false, true, false], seen);
    }

    /// <summary>Who strikes a charged one has to know it before.</summary>
    [Theory, InlineData(EffectType.Electrified_CounterAttack), InlineData(EffectType.Whiteout_ExtraBlockChance)]
    public void WhatActsNowAndThenIsSeenAsLongAsItDoes(EffectType type)
    {
        var (visuals, feet) = (ShowEffect(type), _unit.GetPivotPoint(UnitViewPivotPoint.Base));
        // The changes are made one by one as the result is read. Thirty frames after each give
        // particles time to appear or to die away at the unit's feet.
        var seen = new Action<StepMessage, Action<StepMessage>>[] { visuals.ReceiveEffect, visuals.ActivateEffect, visuals.DeactivateEffect }.Select(change =>
        {
            change(Step(), _ => { });
            for (var i = 0; i < 30; i++) Frame();
            return feet.GetInChildren<ParticleSystem>().Any();
        });
        Assert.Equal([false, true, false], seen);
    }

    [Theory, InlineData(EffectType.WarConstruct_CounterAttack), InlineData(EffectType.PrecisionShot_Aim), InlineData(EffectType.TheWailingDoomStrikes_PendingAttack)]
    public void AWeaponThatIsReadyGlowsUntilItHasStruck(EffectType readiness)
    {
        var (visuals, tip) = (ShowEffect(readiness), _unit.GetPivotPoint(UnitViewPivotPoint.WeaponTip));
        // Here the glow begins with receiving and not with activation, and it is looked for at the
        // tip of the weapon. Three seconds after the loss nothing may be left.
        var seen = new Action<StepMessage, Action<StepMessage>>[] { visuals.ReceiveEffect, visuals.LoseEffect }.Select(change =>
        {
            change(Step(), _ => { });
            for (var i = 0; i < 90; i++) Frame();
            return tip.GetInChildren<ParticleSystem>().Any();
        });
        Assert.Equal([true, false], seen);
    }

    [Theory, InlineData(EffectType.ConquerorImperative, true), InlineData(EffectType.RoyalFanfare_ExtraDmg, true), InlineData(EffectType.RelentlessMarch_Effect, false)]
    public void SomeLightsDieDown(EffectType type, bool fades)
    {
        var (visuals, feet) = (ShowEffect(type), _unit.GetPivotPoint(UnitViewPivotPoint.Base));
        visuals.ReceiveEffect(Step(), _ => { });
        for (var i = 0; i < 60; i++) Frame();
        visuals.LoseEffect(Step(), _ => { });
        Frame();
        // One frame after the loss: lights that die down still have particles, while the others
        // are cut off at once.
        Assert.Equal(fades, feet.GetInChildren<ParticleSystem>().Any());
        for (var i = 0; i < 90; i++) Frame();
        // However it ends, three seconds later nothing remains.
        Assert.Empty(feet.GetInChildren<ParticleSystem>());
    }

    /// <summary>
    /// The sound belongs to the event "SFX_Enter", and Single makes a missing or doubled entry fail
    /// as well.
    /// </summary>
    [Theory, InlineData(EffectType.Fire, "fire"), InlineData(EffectType.Vines, "nature"), InlineData(EffectType.Contaminated, "toxic"), InlineData(EffectType.Darkness, "psychic"),
     InlineData(EffectType.Ice, "cold"), InlineData(EffectType.SpiderWeb, "whoosh")]
    public void WhoeverStepsIntoSomethingHearsWhatItIs(EffectType type, string sound) =>
        Assert.Equal(sound, ((ATileEffectVisualBase)ShowEffect(type)).SoundEffects!.SoundEvents!.Single(it => it.EventName == "SFX_Enter").Sound!.Name);

    [Theory, InlineData(EffectType.RoyalFanfare_ExtraDmg, "ability_close"), InlineData(EffectType.Camouflage_DmgReduction, "ability_nature"), InlineData(EffectType.Bleeding, null)]
    public void SomeEffectsAreHeardWhenTheyEnd(EffectType type, string? sound)
    {
        LoadSounds("abilities");
        // Lost without having been received, so the sound has to come from the ending alone.
        ShowEffect(type).LoseEffect(Step(), _ => { });
        Frame();
        // The first of the two sounds that is playing, or null when neither is; null is what an
        // effect that ends silently has to give.
        Assert.Equal(sound, ((string[])["ability_close", "ability_nature"]).FirstOrDefault(SoundPlayer.Instance!.Get<WwiseSoundManager>()!.IsEventPlaying));
    }

    /// <summary>Whoever has an effect already does not receive it again.</summary>
    [Fact]
    public void EachFurtherHeadCountsLikeTheFirst()
    {
        var views = Fake<IKalnGameViews>.New().On("GetUnitView", _ => _unit).On("GetActor", _ => _unit).On("GetAllUnitViews", _ => new[] { _unit });
        // The first head brings the effect, a further one only updates it. Each round takes fresh
        // visuals, so the count of two can have been kept by nothing but the unit.
        foreach (var type in new[] { StepType.ReceiveEffect, StepType.UpdateEffect })
        {
            var visuals = EngineObject.Clone(AbilityVisualsCatalog.Get(TriggeredAbilityType.HeadClaimer, "Squad"));
            GroupMessage effect = new(null, (EntityId)30, GroupType.Effect_Refresh, nameof(EffectType.HeadClaimer_ExtraDamage), null, [new StepMessage(null, _unit.Id, type, [])]);
            visuals.Init(
                null!, null!, views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, null!, new()),
                new(null, _unit.Id, GroupType.Ability_Power, nameof(TriggeredAbilityType.HeadClaimer), null, [effect]), [], null!);
            visuals.Execute(() => { });
            for (var i = 0; i < 30; i++) Frame();
        }
        Assert.Equal(2, _unit.GetVisualStat(VisualUnitStat.HeadClaimerActivations));
    }

    /// <summary>The blow itself leaves it standing, since it might have jumped away.</summary>
    [Theory, InlineData(0), InlineData(1)]
    public void WhoeverCouldJumpAwayFallsAsSoonAsItIsClearThatHeStays(int wasOverkill)
    {
        // Tells the unit that a deadly hit must not start its fall. Without this tag the hit below
        // would leave it dying, as in the test of the single fall.
        _unit.UpdateStats(Tags((TagKey.UnitStats_IsPlayDeathAnimationOnHit, 0)));
        Hit((TagKey.UnitStats_RemainingHealth, 0));
        Assert.NotEqual(UnitState.Dying, _unit.State);
        var visuals = EngineObject.Clone(AbilityVisualsCatalog.Get(TriggeredAbilityType.Bounce, "Squad"));
        var views = Fake<IKalnGameViews>.New().On("GetUnitView", _ => _unit).On("GetActor", _ => _unit).On("GetAllUnitViews", _ => new[] { _unit });
        // The outcome is a message that has already been executed, with or without overkill. Both
        // have to let the unit fall when the visuals of the ability run.
        StepMessage death = new(null, _unit.Id, StepType.Info, new() { [TagKey.Attack_WasOverkill] = wasOverkill }) { WasExecuted = true };
        visuals.Init(
            null!, null!, views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, null!, new()),
            new(null, _unit.Id, GroupType.Ability_Power, nameof(TriggeredAbilityType.Bounce), null, [death]), [], null!);
        visuals.Execute(() => { });
        Frame();
        Assert.Equal(UnitState.Dying, _unit.State);
    }

    /// <summary>
    /// Gives the visuals of an effect that sits on _unit, ready but not yet told of anything; the
    /// test calls receive, activate, deactivate or lose itself. They are a copy, because the
    /// catalogue keeps one for all. The tiles are what GetAllTiles will answer, none unless they
    /// are passed.
    /// </summary>
    private ATriggeredEffectVisualsBase ShowEffect(EffectType type, params List<TileView> tiles)
    {
        var visuals = EngineObject.Clone(AbilityVisualsCatalog.Get(type, "Squad"));
        var views = Fake<IKalnGameViews>.New().On("GetUnitView", _ => _unit).On("GetAllTiles", _ => tiles);
        visuals.Init(
            views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, null!, new()), null!, new SceneObject("Host").Add<CallbackGameObject>(), _unit.Id, null!, null!, null!);
        return visuals;
    }

    [Fact]
    public void LiesOnTheBoardAfterTheDeadliestBlow()
    {
        Hit((TagKey.UnitStats_RemainingHealth, 0), (TagKey.Attack_WasOverkill, 1));
        RunUntil(() => _unit.State == UnitState.Dead);
        // The body remains wholly visible, even after a blow marked as overkill.
        Assert.Equal(1f, _unit.GetFadeEffect()!.AlphaAmount);
    }

    [Fact]
    public void FallsOnceAndCanComeBack()
    {
        var deaths = 0;
        _unit.RegisterOnDeath(_ => deaths++);
        Hit((TagKey.UnitStats_RemainingHealth, 0));
        Assert.Equal(UnitState.Dying, _unit.State);
        // A second deadly hit during the fall must not count as another death.
        Hit((TagKey.UnitStats_RemainingHealth, 0));
        RunUntil(() => _unit.State == UnitState.Dead);
        for (var i = 0; i < 30; i++) Frame();
        // The dead no longer hold their tile, so others can walk there; the bar and the ring of
        // selection are gone as well.
        Assert.False(Tile(0, 0).HasUnitId());
        Assert.Equal((1, 0f, false), (deaths, _unit.Hud.Value!.healthAndArmorCanvasGroup.Alpha, _unit.PooledView.SelectionVisualization.SceneObject.ActiveSelf));

        // Returning has to undo all of it: bar, ring and the claim to the tile.
        _unit.PlayPreventDying();
        RunUntil(() => _unit.State == UnitState.Idle);
        for (var i = 0; i < 30; i++) Frame();
        Assert.Equal((1f, true), (_unit.Hud.Value!.healthAndArmorCanvasGroup.Alpha, _unit.PooledView.SelectionVisualization.SceneObject.ActiveSelf));
        Assert.Equal(_unit.Id, Tile(0, 0).GetUnitId());
    }

    [Fact]
    public void WhoeverOfASquadHasLostHisPartnerGoesToTheMiddle()
    {
        // A squad of five without a unit around it, so that the places of its members can be
        // watched alone.
        var squad = UnitArt.Model(UnitArt.Look("Squad") with { Members = 5 });
        ModelParts.Complete(squad);
        var members = squad.Get<UnitMembersReference>()!;
        members.Init();
        var places = Places();
        // With four alive the third has lost his partner and goes to the middle, at 0; with five
        // again he returns to his place. The first two are a pair throughout and do not move.
        foreach (var (alive, third) in new[] { (5, places[2]), (4, 0), (5, places[2]) })
        {
            members.SetAliveMembers(alive);
            // Four seconds, ample for the walk to the new place.
            for (var frame = 0; frame < 120; frame++) _world.Step(1 / 30f);
            Assert.Equal([places[0], places[1], third], Places()[..3]);
        }

        // From one side to the other
        float[] Places() => [.. members.Members.Select(member => MathF.Round(member.RootObject.Transform.Position.X, 3))];
    }

    [Fact]
    public void MembersOfASquadFallAndAreHealed()
    {
        // Two are left alive, yet one is counted: the list has three entries for a squad of four,
        // so the count is one lower than the number alive.
        Hit((TagKey.UnitStats_RemainingHealth, 45), (TagKey.UnitStats_NumberOfMembers, 2), (TagKey.UnitStats_NumberOfMembers_Change, 2), (TagKey.Attack_WasMemberKilled, 1));
        RunUntil(() => Standing() == 1);
        _unit.Heal(Step((TagKey.UnitStats_RemainingHealth, 70)), false, false, false, 3);
        // Checked without a frame in between: whoever is healed stands there at once.
        Assert.Equal(2, Standing());
        // Who was healed can fall again.
        Hit((TagKey.UnitStats_RemainingHealth, 45), (TagKey.UnitStats_NumberOfMembers, 2), (TagKey.UnitStats_NumberOfMembers_Change, 1), (TagKey.Attack_WasMemberKilled, 1));
        RunUntil(() => Standing() == 1);

        // One who falls while nobody sees the squad is not there afterwards.
        _unit.Heal(Step((TagKey.UnitStats_RemainingHealth, 70)), false, false, false, 3);
        // While the squad is switched off no fall can be watched, so the member has to be gone as
        // soon as the hit is taken.
        _unit.UnitMembers!.SceneObject.SetActive(false);
        Hit((TagKey.UnitStats_RemainingHealth, 45), (TagKey.UnitStats_NumberOfMembers, 2), (TagKey.UnitStats_NumberOfMembers_Change, 1), (TagKey.Attack_WasMemberKilled, 1));
        Assert.Equal(1, Standing());

        // Each is always as late as before.
        Assert.All(_unit.UnitMembers!.Members, member => Assert.Equal(member.GetAnimationOffset(), member.GetAnimationOffset()));

        int Standing() => _unit.UnitMembers!.Members.Count(member => member.RootObject.ActiveSelf);
    }

    [Fact]
    public void AMemberDoesOneThingAfterTheOther()
    {
        List<string> done = [];
        // The second would be due after 0.1 seconds but has to wait for the first at 0.3. After 7
        // frames, 0.23 seconds, neither has been called; after 11, or 0.37, both have. The delays
        // are not added, as that would take 0.4.
        _unit.UnitMembers!.CallWithMemberTimeOffset(Member(0.3f), true, () => done.Add("first"));
        _unit.UnitMembers.CallWithMemberTimeOffset(Member(0.1f), true, () => done.Add("second"));
        for (var i = 0; i < 7; i++) _world.Step(1 / 30f);
        Assert.Empty(done);
        for (var i = 0; i < 4; i++) _world.Step(1 / 30f);
        Assert.Equal(["first", "second"], done);

        // Two separate references with the same root object, so both count as the same member.
        // Equal limits make the delay exact.
        UnitMemberReference Member(float delay) => new() { RootObject = _unit.UnitMembers.GetMember(0)!.RootObject, AnimationTimeOffsetMin = delay, AnimationTimeOffsetMax = delay };
    }

    /// <summary>As after a revival, or when a cloak comes off.</summary>
    [Fact]
    public void WhoHasFallenStaysAwayWhenTheSquadIsSeenAgain()
    {
        // With two alive, one of the three listed members is left. Fading the whole unit out and
        // in again must not switch the fallen ones back on.
        _unit.SetAliveMembers(2);
        _unit.PlayTemporaryFade(null, 0.01f);
        _unit.PlayFadeIn();
        Assert.Equal([true, false, false], _unit.UnitMembers!.Members.Select(member => member.RootObject.ActiveSelf));

        // Nor does anybody stay lying there who was about to go.
        var fallen = _unit.UnitMembers.GetMember(0)!;
        // Waits until the fade is over, so that the drop below 0.9 that follows comes from the
        // fall alone.
        RunUntil(() => fallen.GetFadeEffect()!.AlphaAmount == 1);
        Hit((TagKey.UnitStats_RemainingHealth, 45), (TagKey.UnitStats_NumberOfMembers, 1), (TagKey.UnitStats_NumberOfMembers_Change, 1), (TagKey.Attack_WasMemberKilled, 1));
        RunUntil(() => fallen.GetFadeEffect()!.AlphaAmount < 0.9f);
        // Interrupts the member's own fade while it is under way. The fading in of the unit must
        // neither bring him back nor leave him lying half gone.
        _unit.PlayTemporaryFade(null, 0.01f);
        _unit.PlayFadeIn();
        RunUntil(() => !fallen.RootObject.ActiveSelf);
    }

    [Fact]
    public void StatsFollowTheSteps()
    {
        // A modification is kept under the entity that caused it, here 3.
        _unit.UpdateStats(Tags((TagKey.UnitStats_Attack_Modification_Change, 5), (TagKey.UnitStats_Attack_Modification_Entity, 3)));
        Assert.Equal(5, _unit.DamageModifications[(EntityId)3]);
        // When the modification is hidden, the new attack value of 9 must not be shown, and the
        // damage stays at 0.
        _unit.UpdateStats(Tags((TagKey.UnitStats_Attack, 9), (TagKey.UnitStats_Modification_Hidden, 1)));
        Assert.Equal(0, _unit.Damage);
        // int.MinValue is no change of that size but the sign that the entry of this entity is to
        // be removed.
        _unit.UpdateStats(Tags((TagKey.UnitStats_Attack_Modification_Change, int.MinValue), (TagKey.UnitStats_Attack_Modification_Entity, 3)));
        Assert.Empty(_unit.DamageModifications);
        _unit.UpdateStats(Tags((TagKey.UnitStats_ExtraHits_Modification_Change, 1), (TagKey.UnitStats_ExtraHits_Modification_Entity, 3)));
        _unit.UpdateStats(Tags((TagKey.UnitStats_ExtraHitsMelee_Modification_Change, 2), (TagKey.UnitStats_ExtraHitsMelee_Modification_Entity, 3)));
        // Melee counts the general extra hits and its own, 1 + 2 = 3; otherwise the general 1
        // stands alone.
        Assert.Equal((1, 3), (_unit.GetExtraHitsModifications(isMelee: false)[(EntityId)3], _unit.GetExtraHitsModifications(isMelee: true)[(EntityId)3]));
    }

    [Fact]
    public void TheTwoNormalAttacksStandInForEachOther()
    {
        var supported = new SceneObject("Model").Add<SupportedAbilityVisuals>();
        var template = new SceneObject("Attack").Add<DefaultVisuals>();
        // A template is there for the one normal attack alone, and the other is asked for below.
        // Heal, which has none, must not be given this one in its place.
        template.AbilityType = ActiveAbilityType.Brem_NormalAttack;
        supported.ActiveVisuals = [template];
        supported.Init(new SceneObject("Parent").Transform);
        Assert.True(supported.HasVisualsFor(ActiveAbilityType.Brem_NormalBossAttack) && !supported.HasVisualsFor(ActiveAbilityType.Heal) && !supported.HasVisualsFor(TriggeredAbilityType.HawkEye));
        var (first, second) = (supported.GetActiveAbilityInstance(ActiveAbilityType.Brem_NormalBossAttack), supported.GetActiveAbilityInstance(ActiveAbilityType.Brem_NormalBossAttack));
        Assert.NotNull(first);
        // Each request makes a new instance, so two attacks do not share their progress.
        Assert.NotSame(first, second);
    }

    [Fact]
    public void AShakenCameraComesToRestWhereItWas()
    {
        var shakes = new SceneObject("Shaken").Add<CameraTimelines>();
        // A place other than zero, since a shake that ends at the origin would otherwise pass.
        shakes.Transform.LocalPosition = new(1, 2, 3);
        shakes.PlayMinorCameraShake(1);
        Frame();
        Assert.NotEqual(new(1, 2, 3), shakes.Transform.LocalPosition);
        // Starts while the first shake has moved the camera. It must still come back to where the
        // camera was before the first one, not to where the second found it.
        shakes.PlayCriticalAttackCameraShake(1);
        for (var i = 0; i < 20; i++) Frame();
        Assert.Equal(new(1, 2, 3), shakes.Transform.LocalPosition);
    }

    [Theory]
    [InlineData("passive"), InlineData("passive, not waited for"), InlineData("attack"), InlineData("any")]
    public void ARecipeLetsItsCasterActAndMayWaitForHim(string how)
    {
        var visuals = Show();
        var animate = visuals.Utils.Actions.Animate;
        // A null stands for the case in which the animation is merely started and nobody waits for
        // it.
        var wait = how switch
        {
            "passive" => animate.PlayCasterPassiveAbilityAnimation(), "attack" => animate.PlayCasterNormalAttackAnimation(),
            "any" => animate.PlayCasterAbilityAnimation(ABaseUnitView.AbilityAnimationType.Attack3), _ => null,
        };
        if (wait == null) animate.StartCasterPassiveAbilityAnimation();
        Frame();
        // The attack may still be starting or be under way after one frame; either will do.
        Assert.Contains(_unit.State, (UnitState[])[UnitState.StartingAttack, UnitState.Attacking]);
        var waiting = wait == null ? null : visuals.Run(wait);
        // Without anything to wait for, the pattern holds for null as well, and the unit's return
        // to idle decides alone.
        RunUntil(() => waiting is not { Done: false } && _unit.State == UnitState.Idle);
    }

    [Fact]
    public void ARecipeTakesHoldOfPartsOfAUnit()
    {
        var visuals = Show();
        var (rotate, elements) = (visuals.Utils.Actions.Rotate, visuals.Utils.Effects.VisualElements);
        SceneObject turret = new("Turret"), barrel = new("Barrel"), wheel = new("Wheel");
        (turret.Transform.Position, barrel.Transform.Position) = (new(9, 0, 0), new(0, 0, 9));
        // The recipes below find the turret by this name.
        _unit.AddVisualElement("turret", turret);
        elements.ScaleVisualElementOverTime(_unit, "turret", new(2), 0.1f);
        wheel.Transform.rotationTo(0.1f, new(0, 90, 0));
        Assert.Equal(turret.Transform.Position, visuals.Utils.Effects.Instantiate.InstantiateEffectAtVisualElement(wheel, _unit, "turret")!.Transform.Position);
        visuals.Run(rotate.WaitForTransformRotationTowards(turret.Transform, _unit.EntityId, 0.1f, Curve.Linear(0, 1)));
        visuals.Run(rotate.WaitForTransformRotationTowardsInitialTarget(barrel.Transform, 0.1f, Curve.Linear(0, 1)));
        // Nine frames are 0.3 seconds, so the movements of 0.1 seconds are over, one after the
        // other as well as side by side.
        for (var i = 0; i < 9; i++) Frame();
        Assert.Equal(new(2), turret.Transform.LocalScale);
        Assert.Equal(1, wheel.Transform.Forward.X, 3);
        foreach (var part in (Transform[])[turret.Transform, barrel.Transform])
            Assert.Equal(1, Vector3.Dot(part.Forward, Vector3.Normalize((_unit.Position - part.Position) with { Y = 0 })), 3);

        visuals.Utils.Actions.Move.AttachUnitToTransform(_unit, turret);
        // Attaching takes the root bone of the figure over to the turret.
        Assert.Same(turret.Transform, _unit.RootBone!.Parent);
        // Tile (2, 2) was given the id 20 by Show, and the step names it by that.
        Assert.Same(Tile(2, 2), visuals.GetSpawnTileView(Step((TagKey.Unit_Foot_Tile_Id_1, 20))));
    }

    [Fact]
    public void OneShotStrikesOneAfterTheOther()
    {
        // The blows leave 100 - 30 = 70 and 100 - 60 = 40. One projectile carries both, and its
        // end is told once.
        var (blows, ends) = (Enumerable.Range(1, 2).Select(i => new GroupMessage(null, (EntityId)7, GroupType.Damage, null, null, [new StepMessage(null, (EntityId)7, StepType.UnitDamaged, Tags((TagKey.UnitStats_RemainingHealth, 100 - i * 30)))])).ToList(), 0);
        var visuals = Show();
        visuals.Run(visuals.SpawnMultiTargetProjectile(blows, AbilityArt.Smoke(Element.Fire), new(0, 0, 9), showDamageFlyoutOnHit: true, onFinished: _ => ends++));
        Frame();
        // Health falls when the projectile strikes and not when it is sent off.
        Assert.Equal(100, _unit.Health);
        RunUntil(() => ends == 1);
        Assert.Equal(40, _unit.Health);
    }

    [Fact]
    public void ATurretTurnsAndWhatCarriesItStays()
    {
        SceneObject turret = new("Turret");
        turret.Transform.SetParent(_unit.ObjectTransform, false);
        _unit.AddVisualElement("Turret", turret);
        // Both are taken before the attack: how the unit stands, and how the turret should stand
        // when it aims at tile (2, 2). Heights are left out, so the aim is level.
        var (before, aim) = (_unit.Transform.Rotation, _unit.ApplyHandednessCorrection(Turn.Towards((Tile(2, 2).Position - _unit.Position) with { Y = 0 })));
        Show(ActiveAbilityType.TovrenHalsk_NormalAttack, (EntityId)20).Execute(() => { });
        for (var i = 0; i < 60; i++) Frame();
        // A quaternion and its negative are the same rotation, hence the absolute value; 1 means
        // that turret and aim agree.
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(turret.Transform.Rotation, aim)), 2);
        Assert.Equal(before, _unit.Transform.Rotation);
    }

    /// <summary>Breaks the ground, and has not struck yet.</summary>
    private sealed class Quake : StyledAbilityVisuals
    {
        protected override IEnumerator Show()
        {
            // The loop after the crash never ends, so whoever runs this has to destroy the object
            // to be rid of it.
            Crash(Caster);
            while (true) yield return null;
        }
    }

    [Fact]
    public void TheMightiestAbilitiesShakeTheCameraMost()
    {
        // A blow of 60 has to shake between one and a half and four times as much as a blow of 1.
        Assert.InRange(Shake(damage: 60) / Shake(damage: 1), 1.5f, 4);

        // Takes a new camera and new visuals for each measurement. The damage stands merely in the
        // message, as 100 - damage left; as the Quake never strikes, both measurements find the
        // unit with full health.
        float Shake(int damage)
        {
            var (camera, visuals, most) = (new SceneObject("Camera").Add<CameraTimelines>(), new SceneObject("Visuals").Add<Quake>(), 0f);
            GroupMessage blow = new(null, _unit.Id, GroupType.Damage, null, null, [new StepMessage(null, _unit.Id, StepType.UnitDamaged, Tags((TagKey.UnitStats_RemainingHealth, 100 - damage)))]);
            var views = Fake<IKalnGameViews>.New().On("GetUnitView", _ => _unit).On("GetBoardElementView", _ => _unit).On("GetAllUnitViews", _ => new[] { _unit });
            visuals.Init(
                null!, null!, views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, camera, new()), new(null, _unit.Id, GroupType.Ability_Power, "Heal", _unit.Id, [blow]), [], null!);
            visuals.Execute(() => { });
            for (var i = 0; i < 90; i++)
            {
                Frame();
                // The camera rests at the origin, so the length of its position is how far it is
                // thrown, and the greatest value of three seconds counts.
                most = MathF.Max(most, camera.Transform.LocalPosition.Length());
            }
            EngineObject.Destroy(visuals.SceneObject);
            return most;
        }
    }

    /// <summary>Or its weapon would sound once more with every such attack.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhatLetAPassiveAbilityAttackHearsNothingOfLaterAttacks(bool isStopped)
    {
        var views = Fake<IKalnGameViews>.New().On("GetActor", _ => _unit).On("GetUnitView", _ => _unit).On("GetBoardElementView", _ => _unit).On("GetAllUnitViews", _ => new[] { _unit });
        var steps = Fake<IQueueableStepHandlerFactory>.New();
        // With a handler that does nothing the group comes to its end by itself. Left without one,
        // it stays under way, which is the case in which it has to be aborted.
        if (!isStopped) steps.On("CreateQueueableHandler", _ => new EmptyStepHandler());
        Ability_Power_GroupHandler handler = new(
            views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, null!, new()), steps.Object, Answers.Create<IQueueableGroupHandlerFactory>(), new(), Answers.Create<IKalnGameHud>(), _actions.Object);
        var isOver = false;
        handler.Execute(new GroupMessage(null, _unit.Id, GroupType.Ability_Power, nameof(TriggeredAbilityType.MartialApotheosis), null, [Step()]), _ => isOver = true);
        Assert.NotNull(_unit.GetAttackAbilityForPassive());
        // While the group is running it listens to the unit's animation events; once over, it must
        // have let go.
        Assert.Equal(isStopped, _unit.AnimationEventReceiver.OnGenericEventFired != null);
        if (isStopped) handler.Abort();
        else Assert.True(isOver);
        // Whether it ended or was aborted, no listener may be left for later attacks to call.
        Assert.Null(_unit.AnimationEventReceiver.OnGenericEventFired);
    }

    [Theory, InlineData(30), InlineData(100)]
    public void WhoeverIsStruckAsItBeginsToActIsNotWaitedForForEver(int damage)
    {
        var visuals = Show();
        var waiting = visuals.Run(visuals.Utils.Actions.Animate.PlayCasterNormalAttackAnimation());
        // Comes before the animation has had a single frame. A damage of 30 leaves 70 and costs a
        // member, 100 kills; in both cases whoever waits for the animation has to be released.
        Hit((TagKey.UnitStats_RemainingHealth, 100 - damage), (TagKey.UnitStats_NumberOfMembers, 2), (TagKey.UnitStats_NumberOfMembers_Change, 1), (TagKey.Attack_WasMemberKilled, 1));
        RunUntil(() => waiting.Done);
    }

    /// <summary>Whoever rides off turns round for nobody.</summary>
    [Theory, InlineData(ActiveAbilityType.ParthianArrowAttack, true), InlineData(ActiveAbilityType.Heal, false)]
    public void AnArrowShotWhileRidingOffThatHitsNobodyIsNotSeen(ActiveAbilityType type, bool isOverAtOnce)
    {
        var isOver = false;
        // The group holds no blows, so the shot hits nobody. The arrow is over before Execute
        // returns, while Heal needs frames, and none are run here.
        Show(type).Execute(() => isOver = true);
        Assert.Equal(isOverAtOnce, isOver);
    }

    /// <summary>Visuals of the unit, not begun yet.</summary>
    /// <param name="target">The unit itself when there is none.</param>
    private AbilityVisualsBase Show(ActiveAbilityType type = ActiveAbilityType.Heal, EntityId? target = null)
    {
        // Gives the tile the id by which tests name it as a target; the views answer for this id
        // and for that of the unit.
        Tile(2, 2).Id = (EntityId)20;
        var views = Fake<IKalnGameViews>.New().On("GetTileView", arguments => Equals(arguments[0], (EntityId)20) ? Tile(2, 2) : null)
            .On("GetUnitView", arguments => Equals(arguments[0], _unit.Id) ? _unit : null).On("GetBoardElementView", arguments => Equals(arguments[0], _unit.Id) ? _unit : Equals(arguments[0], (EntityId)20) ? Tile(2, 2) : null);
        var visuals = EngineObject.Clone(AbilityVisualsCatalog.Get(type, ""));
        visuals.Init(null!, null!, views.Object, Answers.Create<IVisualBattleQuery>(), new(null!, null!, new()), new(null, _unit.Id, GroupType.Ability_Power, $"{type}", target ?? _unit.Id, []), [], null!);
        // Sets up what recipes need, without running them, so that a test can run single actions
        // or call Execute itself.
        visuals.PrepareExecution();
        return visuals;
    }

    private void LoadSounds(string bank)
    {
        SoundPlayer.Instance!.InitSettings(new());
        SoundPlayer.Instance.InitSoundSetup(new(["Sun"]));
        // Loading takes real time and not a number of frames, so the limit is a minute by the
        // clock. Each round runs a frame, asks for the bank if it is missing, and ends when it is
        // loaded and no longer loading.
        Assert.True(SpinWait.SpinUntil(() =>
        {
            Frame();
            if (!SoundPlayer.IsReady() || WwiseSoundBankManager.Get() is not { } banks) return false;
            if (!banks.IsBankLoaded(bank)) banks.LoadBank(bank);
            return banks.IsBankLoaded(bank) && !banks.IsLoadingBank(bank);
        }, TimeSpan.FromMinutes(1)));
    }

    /// <summary>
    /// A hit with number 0; what the unit has left is given by the tags and not reckoned from a
    /// damage.
    /// </summary>
    private void Hit(params (TagKey, int)[] tags) => _unit.GetHit(Step(tags), false, true, false);
    private TileView Tile(int column, int row) => _board.GetLogicalTileAt(column, row)!;

    /// <summary>
    /// One step of 1/30 second. The unit's FixedUpdate is called by hand, and for _unit alone:
    /// other units and machines do not get it.
    /// </summary>
    private void Frame()
    {
        _world.Step(1 / 30f);
        _unit.FixedUpdate();
    }

    /// <summary>
    /// Looks before each frame, so what is already true costs no time. It gives up after 300
    /// frames, ten seconds of the game, and then names the state in which the unit is stuck.
    /// </summary>
    private void RunUntil(Func<bool> done)
    {
        for (var i = 0; i < 300 && !done(); i++) Frame();
        Assert.True(done(), $"still {_unit.State}");
    }

    private static StepMessage Step(params (TagKey, int)[] tags) => Step(0, tags);
    /// <summary>
    /// Addressed to unit 7 and without a particular type, for methods that are called directly. The
    /// number tells the unit which news is later.
    /// </summary>
    private static StepMessage Step(int number, params (TagKey, int)[] tags) => new(null, (EntityId)7, default, Tags(tags)) { Number = number };
    /// <summary>
    /// Keeps the order in which the tags are written. The same tag twice throws.
    /// </summary>
    private static OrderedDictionary<TagKey, int> Tags(params (TagKey Key, int Value)[] tags) => new(tags.Select(tag => KeyValuePair.Create(tag.Key, tag.Value)));
}
