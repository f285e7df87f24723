/*
 * Plays touches into UnitSelectionFsm on a real Battle and checks which state it ends in and what
 * it asks for. The constructor places four pieces, starts the battle, brings the match view to the
 * same turn and puts the machine in its first state. What the machine asks of the fake _actions
 * takes effect: selections go to _selection, which the query was given, and moves are applied to
 * the battle. Moves, attacks and whatever a test adds are written in order to _moves, which the
 * assertions read. xUnit makes a new instance for each case, so only static fields outlive a test.
 */
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>Touches of a player on a real battle, until the moves that come out of them.</summary>
public sealed class InputStateTests : IDisposable
{
    /// <summary>
    /// Two clocks are at work: a long press grows with the time given to _world.Step, while the
    /// lock of a tile is timed by _now, which the machine reads through ITimeQuery.
    /// </summary>
    private readonly World _world = new(new(540, 960));
    private readonly Battle _battle = new();
    private readonly BoardSelection _selection = new();
    /// <summary>
    /// Also holds attacks, ends of turns and the notes of single tests, in the order they were
    /// asked for. A test that expects it to be empty therefore rules out all of these at once.
    /// </summary>
    private readonly List<string> _moves = [];
    private readonly Fake<IStateMachineActions> _actions = Fake<IStateMachineActions>.New();
    private readonly MatchView _match = new(0);
    private readonly Touches _touches = new();
    /// <summary>
    /// The distances matter: _enemy at 4/3 is a neighbour of _own at 4/2 and can be struck without
    /// a step, while _far at 7/2 needs a move first. _other is a second piece of the player, out of
    /// the way at 1/1.
    /// </summary>
    private readonly Piece _own, _other, _enemy, _far;
    private readonly UnitSelectionFsm _fsm;
    /// <summary>
    /// Caught when the machine sets its handler for the button, so that a test can press the button
    /// by calling it.
    /// </summary>
    private Action? _endTurn;
    /// <summary>
    /// Id of the machine of war that stands on the platform, or null if it is empty. The query
    /// learns of it through the faked views.
    /// </summary>
    private string? _onPlatform;
    private float _now;

    public InputStateTests()
    {
        _own = _battle.Add(Battle.You, 4, 2);
        _other = _battle.Add(Battle.You, 1, 1);
        _enemy = _battle.Add(Battle.Foe, 4, 3);
        _far = _battle.Add(Battle.Foe, 7, 2);
        _battle.Start();
        var state = _battle.State;
        // The view must name the same player and the same count of turns as the battle. If it lags
        // behind, the machine takes the turn as not yet seen: it offers nothing and does not end
        // it.
        _match.SetCurrentPlayer(state.GetCurrentPlayerEntityId(), state.TurnsStartedByCurrentPlayer(), true, false, true);
        var views = Fake<IKalnGameViews>.New().On("HasUnitView", _ => true).On("get_FirstPlayerEntityIdOfHumanOnThisDevice", _ => _battle.Player(Battle.You).Id)
            .On("get_PlayerEntityIdsOfHumansOnThisDevice", _ => (EntityId[])[_battle.Player(Battle.You).Id])
            .On("GetPlaceholderMachineOfWarUnitOrNull", _ => _onPlatform);
        VisualBattleQuery query = new(
            _battle.Runner.BattleQuery, state, new() { SecondsToLockTile = 0.5f }, _match, null!, _battle.Configuration, Fake<IGameModeSource>.New().Object, 10, null!, false);
        query.SetBoardSelection(_selection);
        query.SetKalnGameViews(views.Object);
        // A move is really applied, so that an attack after it starts from the new tile. Attacks
        // and the end of the turn are only noted: a struck enemy stays alive where it is, and a
        // test can go on tapping it.
        _actions.On("SelectUnit", a => Select((IEntity?)a[0])).On("DeselectUnit", _ => Select(null)).On("SetSelectedTile", a => _selection.SelectedTile = (IEntity?)a[0])
            .On("MoveUnit", a => Note($"move to {Place(a[1])}",
                () => _battle.Apply(new MoveUnitMessage(((IEntity)a[0]!).Id, [new(query.GetPosition((IEntity)a[1]!).Column, query.GetPosition((IEntity)a[1]!).Row)], false))))
            .On("Attack", a => Note($"attack {Place(a[1])}", null)).On("EndTurn", _ => Note("end", null)).On("set_OnEndTurnButtonTapped", a => _endTurn = (Action?)a[0]);
        _fsm = new(_actions.Object, state, query, Fake<ITimeQuery>.New().On("SecondsSinceAppStart", _ => _now).Object, _touches, null!, Fake<IGameModeSource>.New().Object, null!);
        _fsm.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void ATapSelectsASecondTapOnATileMoves()
    {
        // The first tap on 3/2 only marks it as the target, which is why nothing is noted yet. The
        // second tap on the same tile confirms it.
        Tap(_own.Entity);
        Assert.IsType<OwnUnit_didntMove_didntAttack.UnitNormallySelected>(_fsm.CurrentState);
        Tap(_battle.Tile(3, 2));
        Assert.IsType<MovementTargetSelectedState>(_fsm.CurrentState);
        Assert.Empty(_moves);
        Tap(_battle.Tile(3, 2));
        Assert.Equal(["move to 3/2"], _moves);
    }

    /// <summary>The header tells of the player's turn a moment before he can act.</summary>
    [Fact]
    public void AHeroWhoIsTappedWhileTheTurnIsAnnouncedIsChosenWhenItBegins()
    {
        // The tap is remembered during the other's turn and carried out by StartTurn. In the
        // second round a tap on a tile follows, and the hero is not chosen any more. The null also
        // shows that the choice from the first round did not survive.
        _fsm.AiTurn();
        Tap(_own.Entity);
        _fsm.StartTurn(true, false);
        Assert.Equal(_own.Entity, _selection.SelectedUnit);
        _fsm.AiTurn();
        Tap(_own.Entity);
        Tap(_battle.Tile(3, 2));
        _fsm.StartTurn(true, false);
        Assert.Null(_selection.SelectedUnit);
    }

    /// <summary>While the last blows are shown, the battle may have reached the next turn, which nobody has seen.</summary>
    [Theory, InlineData(0, 1), InlineData(1, 0)]
    public void OnlyATurnThatIsSeenIsEnded(int turnsBehind, int expected)
    {
        // With 0 behind, the view shows the same turn as the battle and the button notes one
        // "end". With 1 behind, the battle is already a turn further than the picture, and the
        // same tap must do nothing.
        _match.SetCurrentPlayer(_match.CurrentPlayerId, _battle.State.TurnsStartedByCurrentPlayer() - turnsBehind, true, false, true);
        _endTurn!();
        Assert.Equal(expected, _moves.Count);
    }

    /// <summary>Whoever gives up does so in the middle of something, and what is still shown of it begins turns.</summary>
    [Fact]
    public void AfterTheMatchNobodyGetsATurn()
    {
        // Each call after this one would otherwise lead to another state. The machine has to stay
        // in MatchEndedState through all of them, and the two taps must neither select nor strike.
        _fsm.FinishMatch();
        _fsm.WaitForPlayerTurnToVisuallyEnd();
        foreach (var isHuman in (bool[])[true, false]) _fsm.StartTurn(isHuman, false);
        _fsm.UnitDrafting(default, DraftMode.Standard, default, PlayerType.Human, [], default, default);
        _fsm.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
        Tap(_own.Entity);
        Tap(_enemy.Entity);
        Assert.IsType<MatchEndedState>(_fsm.CurrentState);
        Assert.Empty(_moves);
    }

    [Fact]
    public void ATesterPutsTheChosenEffectOnATileByATap()
    {
        _actions.On("ToggleTileEffect", a => Note($"{a[1]} on {Place(a[0])}", null));
        // The field is static and would reach into other tests, so it is put back to None. The
        // second tap then shows that without an effect the tile is not toggled.
        TileEffectClicker.StaticEffectType = EffectType.Fire;
        Tap(_battle.Tile(3, 2));
        TileEffectClicker.StaticEffectType = EffectType.None;
        Tap(_battle.Tile(3, 2));
        Assert.Equal(["Fire on 3/2"], _moves);
    }

    [Fact]
    public void ATapOnANeighbourAttacksAtOnce()
    {
        Tap(_own.Entity);
        Tap(_enemy.Entity);
        Assert.Equal(["attack 4/3"], _moves);
        Assert.IsType<NothingSelected.NormalState>(_fsm.CurrentState);
    }

    [Fact]
    public void ATargetOutOfReachIsReachedByTwoTaps()
    {
        // The first tap only suggests a way. The second one gives two requests, and the move has
        // to come first because the strike needs the new place. Which tile is taken is left open,
        // hence the check of the beginning alone.
        Tap(_own.Entity);
        Tap(_far.Entity);
        Assert.IsType<MovementSuggestionState>(_fsm.CurrentState);
        Tap(_far.Entity);
        Assert.Equal(2, _moves.Count);
        Assert.StartsWith("move to", _moves[0]);
        Assert.Equal("attack 7/2", _moves[1]);
    }

    /// <summary>Also where he could be struck from nowhere else: the tile may only have been looked at.</summary>
    [Fact]
    public void FromAChosenTileATargetIsStruckByTwoTaps()
    {
        // The tile 6/2 is beside the target at 7/2 and was chosen by the player, so the move has
        // to end exactly there and not on a tile that the machine would suggest.
        Tap(_own.Entity);
        Tap(_battle.Tile(6, 2));
        Assert.IsType<MovementTargetSelectedState>(_fsm.CurrentState);
        Tap(_far.Entity);
        Assert.Empty(_moves);
        Tap(_far.Entity);
        Assert.Equal(["move to 6/2", "attack 7/2"], _moves);
    }

    /// <summary>Even whom the next tap would strike. Late pictures make no long press of a tap.</summary>
    [Theory, InlineData(true, 0.1f, true), InlineData(false, 0.1f, true), InlineData(true, 2f, false)]
    public void ALongPressOnlyTellsWhoThatIs(bool isMarked, float seconds, bool isLong)
    {
        // Either target would be struck by a plain tap: the marked one by its second, the
        // neighbour by its first. Eight frames of 0.1 seconds, 0.8 in all, make a long press, but
        // two frames of 2 seconds do not, though they last longer. After a long press nothing may
        // be noted until the further tap, which strikes as usual.
        object? read = null;
        _actions.On("ShowUnitInfoBar", a => read = a[0]);
        Tap(_own.Entity);
        if (isMarked) Tap(_far.Entity);
        var target = isMarked ? _far.Entity : _enemy.Entity;
        Down(target);
        for (var i = 0; i < (isLong ? 8 : 2); i++)
        {
            _world.Step(seconds);
            _fsm.HandleMouseButtonHeldDown(default, target);
        }
        Up(target);
        Assert.Equal((isLong, isLong), (_moves.Count == 0, read == target));
        if (isLong) Tap(target);
        Assert.NotEmpty(_moves);
    }

    /// <summary>A chosen hero does not go there, and what is told stays when the finger is lifted.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ALongPressOnATileOnlyTellsWhatItIs(bool isChosen)
    {
        // A list and not a single value, because the frames go on after the press has become long
        // and the tile must still be told of only once.
        List<object?> read = [];
        _actions.On("ShowTileInfoHud", a =>
        {
            read.Add(a[0]);
            return null;
        });
        var tile = _battle.Tile(3, 2);
        if (isChosen) Tap(_own.Entity);
        Down(tile);
        for (var i = 0; i < 8; i++)
        {
            _world.Step(0.1f);
            _fsm.HandleMouseButtonHeldDown(default, tile);
        }
        Assert.Equal([tile], read);
        // Taken before the finger is lifted: lifting it must change neither the state nor what is
        // shown, and with a chosen hero it must not count as a tap on a target.
        var state = _fsm.CurrentState;
        Up(tile);
        Assert.Equal((state, 1, 0), (_fsm.CurrentState, read.Count, _moves.Count));
    }

    [Theory, InlineData(20, 0.03f, 0, true), InlineData(10, 0.03f, 0, false), InlineData(1, 2f, 0, false), InlineData(3, 0.4f, 0, false), InlineData(6, 0.4f, 0, true), InlineData(40, 0.03f, 4, false)]
    public void AFingerThatRestsLocksATileButLatePicturesAndASlowWayAcrossDoNot(int frames, float seconds, int pixels, bool locks)
    {
        var isLocked = false;
        _actions.On("SetLockedTile", _ => isLocked = true);
        _now = 100;
        Down(_own.Entity);
        // One call more than there are frames, so that the last one comes exactly frames times
        // seconds after the first. The lock needs 0.5 seconds: 20 × 0.03 = 0.6 is enough, 10 ×
        // 0.03 = 0.3 is not. Late frames count for less than they last, as 3 × 0.4 = 1.2 does not
        // lock but 6 × 0.4 does. With 4 pixels a frame the finger does not rest, even if it stays
        // on the same tile for 1.2 seconds.
        for (var i = 0; i <= frames; i++, _now += seconds) _fsm.HandleMouseButtonHeldDown(new(40 + i * pixels, 0, 0), _battle.Tile(3, 2));
        Assert.Equal(locks, isLocked);
    }

    [Fact]
    public void ADragFromTheUnitMovesOrAttacksWhenTheFingerIsLifted()
    {
        // While the finger is down the target follows it, from the tile to the enemy, and nothing
        // is carried out. Only the last target counts when it is lifted, so there is an attack and
        // no move to 3/2.
        Down(_own.Entity);
        _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _battle.Tile(3, 2));
        Assert.IsType<Swipe_MovementTargetSelected>(_fsm.CurrentState);
        _fsm.HandleMouseButtonHeldDown(new(80, 0, 0), _enemy.Entity);
        Assert.IsType<Swipe_AttackTargetSelected>(_fsm.CurrentState);
        Up(_enemy.Entity);
        Assert.Equal(["attack 4/3"], _moves);
    }

    /// <summary>Somebody strikes whoever moves, and the finger was too quick for anybody to read of it.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ADragThatWouldCostHealthWaitsForATap(bool isStrike)
    {
        // The strike is aimed at the far enemy because a neighbour could be hit without any way.
        // Lifting the finger leaves the target marked, and a tap on the same target then confirms
        // it, as the move that is noted shows.
        _actions.On("get_IsWayHarmful", _ => true);
        var target = isStrike ? _far.Entity : _battle.Tile(3, 2);
        Down(_own.Entity);
        _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), target);
        Up(target);
        Assert.Empty(_moves);
        Tap(target);
        Assert.StartsWith("move to", _moves[0]);
    }

    [Fact]
    public void ADragShowsTheWeaponForWhereTheAttackerStands()
    {
        Down(_own.Entity);
        // The second argument tells where the attacker will stand. A neighbour is struck from
        // where he is, so it must be 4/2, his own place, and not the 4/3 of the target.
        _actions.On("ShowAbilitySelectionHudIfNecessaryAndSelect", a => Note($"weapon at {Place(a[1])}", null));
        _fsm.HandleMouseButtonHeldDown(new(80, 0, 0), _enemy.Entity);
        Assert.IsType<Swipe_AttackTargetSelected>(_fsm.CurrentState);
        Assert.Equal("weapon at 4/2", _moves[^1]);
    }

    /// <summary>Over the panels nothing of the board is under the finger, but something is where it lifts.</summary>
    [Fact]
    public void AFingerDrawnAwayFromItsTargetDoesNothing()
    {
        // All six pairs run on the same machine, so each round also shows that the one before left
        // nothing that hinders a new drag. The target must be given up as soon as the finger is
        // held elsewhere. Lifting it over 0/0 must neither bring the old target back nor make a
        // new one.
        foreach (var target in (IEntity[])[_enemy.Entity, _far.Entity, _battle.Tile(3, 2)])
        {
            foreach (var elsewhere in (IEntity?[])[null, _other.Entity])
            {
                Down(_own.Entity);
                _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), target);
                Assert.IsAssignableFrom<BaseSwipeUnitSelectionState>(_fsm.CurrentState);
                _fsm.HandleMouseButtonHeldDown(new(80, 0, 0), elsewhere);
                Up(_battle.Tile(0, 0));
            }
        }
        Assert.Empty(_moves);
    }

    [Fact]
    public void WhoeverIsPulledOutOfReachStaysChosenAndHearsWhy()
    {
        _actions.On("FlyoutCannotGo", a => Note($"{a[1]} {Place(a[0])}", null));
        // The first round begins with nobody chosen, the second with the unit still chosen from
        // the first. Both have to end alike and give the reason once each.
        foreach (var _ in (int[])[1, 2])
        {
            Down(_own.Entity);
            foreach (var over in (IEntity[])[_battle.Tile(3, 2), _battle.Tile(0, 7)]) _fsm.HandleMouseButtonHeldDown(new(80, 0, 0), over);
            // Called directly because Up sends the default position, while here the finger is
            // lifted at the same point where it was held last.
            _fsm.HandleMouseButtonUpThisFrame(new(80, 0, 0), _battle.Tile(0, 7), _battle.Tile(0, 7));
            Assert.IsType<OwnUnit_didntMove_didntAttack.UnitNormallySelected>(_fsm.CurrentState);
        }
        Assert.Equal(["Far 0/7", "Far 0/7"], _moves);
    }

    /// <summary>Some abilities leave their owner the way.</summary>
    [Fact]
    public void WhoeverMayStillWalkAfterAStrikeIsNotOfferedAnother()
    {
        // The flag marks the strike as used up while the way is still open. The same drag as in
        // the test above must therefore fall back to the state for a unit that has attacked, not
        // to the one that offers an attack.
        _own.Entity.GetComponent<UnitFlagsComponent>().Add(UnitFlag.ActiveAbilityUsed);
        Down(_own.Entity);
        foreach (var over in (IEntity[])[_battle.Tile(3, 2), _battle.Tile(0, 7)]) _fsm.HandleMouseButtonHeldDown(new(80, 0, 0), over);
        _fsm.HandleMouseButtonUpThisFrame(new(80, 0, 0), _battle.Tile(0, 7), _battle.Tile(0, 7));
        Assert.IsType<OwnUnit_didntMove_didAttack.UnitNormallySelected>(_fsm.CurrentState);
    }

    /// <summary>The first lift only told the player what speaks against the strike.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverIsWarnedOfAStrikeAndTapsOrDrawsElsewhereDoesNothing(bool isDrawn)
    {
        _actions.On("TryAskFirst", _ => true);
        Down(_own.Entity);
        _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _enemy.Entity);
        Up(_enemy.Entity);
        // From here on no question holds a strike back. If the target from the first lift were
        // still waiting, the next touch would carry it out and it would appear in _moves.
        _actions.On("TryAskFirst", _ => false);
        if (isDrawn)
        {
            Down(_enemy.Entity);
            for (var i = 1; i < 4; i++) _fsm.HandleMouseButtonHeldDown(new(40 * i, 0, 0), _battle.Tile(3, 2));
            Up(_battle.Tile(3, 2));
        }
        else Tap(_battle.Tile(0, 0));
        Assert.Empty(_moves);
    }

    /// <summary>A pause or a lesson may come between the finger's beginning and its end.</summary>
    [Fact]
    public void AfterATouchWhoseEndWasNotSeenTheNextTapMeansWhatItAlwaysDoes()
    {
        // The Down on the own unit has no Up. The next tap must start a touch of its own, and as
        // the unit was already chosen by the Down, a tap on the far enemy suggests a way instead
        // of only showing him. The back key then clears the choice for the second round.
        foreach (var isDrawn in (bool[])[false, true])
        {
            Down(_own.Entity);
            if (isDrawn) _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _battle.Tile(3, 2));
            Tap(_far.Entity);
            Assert.IsType<MovementSuggestionState>(_fsm.CurrentState);
            _fsm.HandleOnBackButtonPressed();
        }
        Assert.Empty(_moves);
    }

    [Fact]
    public void AfterTheWheelTheNextTapMeansWhatItAlwaysDoes()
    {
        // The wheel is turned in three situations: with nothing chosen, with a unit chosen and
        // with a way suggested. Each time the tap after it must be taken as a whole tap and not as
        // the end of a camera movement.
        Scroll();
        Tap(_own.Entity);
        Assert.IsType<OwnUnit_didntMove_didntAttack.UnitNormallySelected>(_fsm.CurrentState);
        Scroll();
        Tap(_far.Entity);
        Assert.IsType<MovementSuggestionState>(_fsm.CurrentState);
        Scroll();
        Tap(_far.Entity);
        Assert.Equal("attack 7/2", _moves[^1]);
    }

    [Fact]
    public void WhoeverIsWarnedOfAStrikeCanChooseSomethingElse()
    {
        // The question stays open in both rounds, so no attack is noted. A tapped ability leaves
        // the warned strike, goes back to the chosen unit and is passed on once; the back key lets
        // go of the unit as well.
        _actions.On("TryAskFirst", _ => true).On("OnAbilityTapped", _ => Note("ability", null));
        foreach (var isAbility in (bool[])[true, false])
        {
            Down(_own.Entity);
            _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _enemy.Entity);
            Up(_enemy.Entity);
            Assert.IsType<Swipe_AttackTargetSelected>(_fsm.CurrentState);
            if (isAbility) _fsm.CurrentState.AbilityTapped(Fake<IUnitAbility>.New().Object);
            else _fsm.HandleOnBackButtonPressed();
            Assert.IsType(isAbility ? typeof(OwnUnit_didntMove_didntAttack.UnitNormallySelected) : typeof(NothingSelected.NormalState), _fsm.CurrentState);
            _fsm.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
        }
        Assert.Equal(["ability"], _moves);
    }

    [Fact]
    public void AFingerLiftedOverAnEmptyPlatformIsNoMistakeToExplain()
    {
        _actions.On("FlyoutAbilityError", _ => Note("explained", null));
        Down(_own.Entity);
        _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _battle.Tile(3, 2));
        Assert.IsType<Swipe_MovementTargetSelected>(_fsm.CurrentState);
        // No held frame comes over the platform, so 3/2 is still the target and the move is
        // carried out. The platform itself is not part of the battle.
        Up(Blueprints.MachineOfWarPlatform((EntityId)9999));
        Assert.Equal(["move to 3/2"], _moves);
    }

    /// <summary>
    /// Each way of waiting with the call that leads to it. The theory gets only the keys, as xUnit
    /// can show strings as separate cases, and looks the call up again by name.
    /// </summary>
    private static readonly Dictionary<string, Action<UnitSelectionFsm>> _waits = new()
    {
        ["the first turn"] = it => it.StartMatch(skipUnitDeployment: true), ["the end of the turn"] = it => it.WaitForPlayerTurnToVisuallyEnd(),
        ["the computer"] = it => it.AiTurn(), ["the computer, with a finger down"] = it => it.AiTurn_ForbiddenCameraMovement(), ["others"] = it => it.OnlyInspect(),
    };

    public static TheoryData<string> Waits => [.. _waits.Keys];

    [Theory, MemberData(nameof(Waits))]
    public void TheBackKeyPausesWhileThePlayerWaitsFor(string what)
    {
        _actions.On("ShowPauseMenuIfButtonVisible", _ => Note("paused", null));
        _waits[what](_fsm);
        _fsm.HandleOnBackButtonPressed();
        Assert.Single(_moves);
    }

    [Fact]
    public void BeforeTheBattleTheBackKeyPausesAlsoWithSomebodyInTheHand()
    {
        // "dropped" is noted only to catch the wrong order: the key must pause and leave the
        // machine in the hand, so this word may not appear.
        _actions.On("ShowPauseMenuIfButtonVisible", _ => Note("paused", null)).On("UnitDeployment_ClearHand", _ => Note("dropped", null));
        _fsm.UnitDeployment();
        ((IDeploymentHudCallbacks)_fsm.CurrentState!).OnUnitInHand("machine", isMachineOfWar: true);
        _fsm.HandleOnBackButtonPressed();
        Assert.Equal(["paused"], _moves);
    }

    /// <summary>Who only wanted to read about it would go to battle without it.</summary>
    [Theory, InlineData("a tap elsewhere"), InlineData("a hero"), InlineData("the start")]
    public void AMachineInTheHandGoesBackToItsPlatformAfter(string what)
    {
        // A small platform: removing empties it only if the id is the one that stands there, and
        // placing puts the id back. Both handlers return null or the id, which the check does not
        // depend on.
        _actions.On("UnitDeployment_TryRemoveUnitFromBoard", a => _onPlatform == (string?)a[0] ? _onPlatform = null : null)
            .On("UnitDeployment_PlaceMachineOfWarUnitOnBoard", a => _onPlatform = (string?)a[0]);
        _fsm.UnitDeployment();
        var hud = (IDeploymentHudCallbacks)_fsm.CurrentState!;
        _onPlatform = "machine";
        hud.OnUnitInHand("machine", isMachineOfWar: true);
        // Taking it in the hand has to empty the platform first. Without this check the last
        // assertion would also hold if the machine had never left.
        Assert.Null(_onPlatform);
        if (what == "a hero") hud.OnUnitInHand("hero", isMachineOfWar: false);
        else if (what == "the start") hud.StartBattle(["hero"]);
        else Tap(null);
        Assert.Equal("machine", _onPlatform);
    }

    [Fact]
    public void TheBackKeyTakesTheBoardFromAFingerThatIsAboutToStrike()
    {
        Down(_own.Entity);
        _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _enemy.Entity);
        Assert.IsType<Swipe_AttackTargetSelected>(_fsm.CurrentState);
        // The finger is still down when the key is pressed. The rest of its touch, one more held
        // frame and the lift over the enemy, must not find a target again.
        _fsm.HandleOnBackButtonPressed();
        _fsm.HandleMouseButtonHeldDown(new(40, 0, 0), _enemy.Entity);
        Up(_enemy.Entity);
        Assert.Empty(_moves);
        Assert.IsType<NothingSelected.NormalState>(_fsm.CurrentState);
    }

    [Fact]
    public void WhileOthersActEverythingTellsAboutItself()
    {
        // It stands on no tile of the battle, so Place cannot be asked about it and it is
        // recognised by Equals. The taps follow each other without a reset, and the own hero too
        // is only shown, not chosen.
        var machine = Blueprints.Machine((EntityId)9999);
        foreach (var action in (string[])["ShowUnitInfoBar", "ShowTileInfoHud"]) _actions.On(action, a => Note($"about {(machine.Equals(a[0]) ? "the machine" : Place(a[0]))}", null));
        _fsm.AiTurn();
        foreach (var it in (IEntity[])[_far.Entity, _own.Entity, _battle.Tile(0, 7), machine]) Tap(it);
        Assert.Equal(["about 7/2", "about 4/2", "about 0/7", "about the machine"], _moves);
    }

    /// <summary>Once it has acted, another one takes its place.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ATapBesideAChosenMachineLetsGoOfIt(bool canAct)
    {
        var (own, other) = (Blueprints.Machine((EntityId)9999), Blueprints.Machine((EntityId)9998));
        _actions.On("ShowUnitInfoBar", a => other.Equals(a[0]) ? Note("about the other machine", null) : null).On("ShowTileInfoHud", a => Note($"about {Place(a[0])}", null));
        // A tile is told of in neither case: the tap only lets go. Another machine is told of only
        // if the chosen one has no action left; if it can still act, the tap just lets go of it.
        foreach (var it in (IEntity[])[_battle.Tile(0, 7), other])
        {
            if (canAct) _fsm.OwnMachine_HasActionLeft_MachineSelected(own);
            else _fsm.OwnMachine_HasNoActionLeft_MachineSelected(own);
            Tap(it);
            if (canAct || it.IsTile()) Assert.IsType<NothingSelected.NormalState>(_fsm.CurrentState);
        }
        Assert.Equal(canAct ? [] : ["about the other machine"], _moves);
    }

    [Fact]
    public void BeforeTheBattleAnEnemyTellsAboutItselfEvenIfAHeroIsInTheHand()
    {
        string? shown = null, held = null;
        IDeploymentHudCallbacks? hud = null;
        // Plays the hud: held is set before the callback runs, so a request to clear the hand from
        // inside it finds null and does not call back without end. The hud is known only once
        // UnitDeployment has shown it.
        void Hold(string? hero) => hud!.OnUnitInHand(held = hero, isMachineOfWar: false);
        _actions.On("UnitDeployment_ShowHud", a => hud = (IDeploymentHudCallbacks?)a[0]).On("UnitDeployment_ShowUnitInfoBarHud", a => shown = (string?)a[0])
            .On("UnitDeployment_HideUnitInfoBarHud", _ => shown = null).On("ShowUnitInfoBar", a => shown = Place(a[0]))
            .On("UnitDeployment_ClearHand", _ => { if (held != null) Hold(null); return null; });
        _fsm.UnitDeployment();
        Hold("hero");
        Assert.Equal("hero", shown);
        Tap(_far.Entity);
        // Clearing the hand can hide the bar again through the callback. The enemy must therefore
        // be shown after the hero has been put away, or nothing would be left to see.
        Assert.Equal("7/2", shown);
    }

    /// <summary>Whoever sees that the others are done taps at once. A touch that has gone elsewhere meanwhile is no tap.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ATapAcrossTheBeginningOfTheTurnSelects(bool staysThere)
    {
        _fsm.AiTurn();
        // The touch begins in the turn of the others and ends in the player's. Lifted on the same
        // unit it is a tap; lifted on another it selects neither of the two, and the next tap
        // works as usual.
        Down(_own.Entity);
        _fsm.PlayerTurn();
        Up(staysThere ? _own.Entity : _other.Entity);
        Assert.Equal(staysThere ? _own.Entity : null, _selection.SelectedUnit);
        Tap(_other.Entity);
        Assert.Equal(_other.Entity, _selection.SelectedUnit);
    }

    [Fact]
    public void EnemiesAndTilesAreLookedAtAndTappedAway()
    {
        Tap(_far.Entity);
        Assert.IsType<InspectEnemyState>(_fsm.CurrentState);
        Tap(_far.Entity);
        Assert.IsType<NothingSelected.NormalState>(_fsm.CurrentState);
        // Beside whoever is shown or chosen, the first tap on a tile only lets go of him.
        var tile = _battle.Tile(0, 7);
        // The flag tells whether the tap on 0/7 only lets go, so that a second one is needed to
        // look at it. From one tile to another no such step is needed. The last tap ends the look
        // at the tile, so that each round starts with nothing shown.
        foreach (var (shown, isLetGo) in ((IEntity, bool)[])[(_far.Entity, true), (_own.Entity, true), (_battle.Tile(7, 7), false)])
        {
            Tap(shown);
            Tap(tile);
            Assert.Equal(isLetGo, _fsm.CurrentState.GetType() == typeof(NothingSelected.NormalState));
            if (isLetGo) Tap(tile);
            Assert.IsType<InspectTileState>(_fsm.CurrentState);
            Tap(tile);
        }
        // The key for the way back pauses.
        _actions.On("ShowPauseMenuIfButtonVisible", _ => Note("paused", null));
        foreach (var shown in (IEntity[])[_far.Entity, tile])
        {
            Tap(shown);
            var state = _fsm.CurrentState;
            _fsm.HandleOnBackButtonPressed();
            Assert.Same(state, _fsm.CurrentState);
            Tap(shown);
        }
        Assert.Equal(["paused", "paused"], _moves);
        // Where nobody could stand there is nothing to tell.
        tile.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Hole;
        Tap(tile);
        Assert.IsType<NothingSelected.NormalState>(_fsm.CurrentState);
        Tap(_other.Entity);
        Assert.Equal(_other.Entity, _selection.SelectedUnit);
    }

    [Fact]
    public void NothingIsOfferedWhileTheBoardShowsAnEarlierTurn()
    {
        // The battle is in the player's turn, but the view still shows the opponent. What is seen
        // decides, so the machine waits and a tap does not get it out of that state.
        _match.SetCurrentPlayer(_battle.Player(Battle.Foe).Id, 3, false, false, false);
        _fsm.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
        Assert.IsType<WaitingForPlayerTurnToEndVisuallyState>(_fsm.CurrentState);
        Tap(_own.Entity);
        Assert.IsType<WaitingForPlayerTurnToEndVisuallyState>(_fsm.CurrentState);
    }

    [Fact]
    public void InTheTurnOfAnOpponentElsewhereEverythingCanOnlyBeLookedAt()
    {
        _fsm.StartTurn(isCurrentPlayerHumanControlled: false, useSyncPvpEnemyTurnInputState: true);
        foreach (var unit in new[] { _own.Entity, _enemy.Entity })
        {
            Tap(unit);
            Assert.IsType<SyncPvpEnemyTurn_InspectUnitState>(_fsm.CurrentState);
        }
        Tap(_enemy.Entity);
        Assert.IsType<SyncPvpEnemyTurnState>(_fsm.CurrentState);
        // Each tile tells what it is, until it is tapped again. The key for the way back pauses.
        List<string> told = [];
        _actions.On("ShowTileInfoHud", a => Tell(Place(a[0]))).On("ResetInspectedTile", _ => Tell("none")).On("ShowPauseMenuIfButtonVisible", _ => Tell("pause"));
        foreach (var tile in (IEntity[])[_battle.Tile(0, 7), _battle.Tile(3, 2), _battle.Tile(3, 2), _battle.Tile(0, 7)]) Tap(tile);
        _fsm.HandleOnBackButtonPressed();
        // Each tap first resets what was shown: 0/7 gives "none" and "0/7", 3/2 gives "none" and
        // "3/2", the second tap on 3/2 only "none", and 0/7 is told of again.
        Assert.Equal(["none", "0/7", "none", "3/2", "none", "none", "0/7", "pause"], told);
        Assert.Empty(_moves);

        object? Tell(string what)
        {
            told.Add(what);
            return null;
        }
    }

    [Fact]
    public void AnyTouchesInAnyOrderLeaveAStateThatGoesOn()
    {
        var isCameraMoving = false;
        _actions.On("StartMovingCamera", _ => isCameraMoving = true).On("StopMovingCamera", _ => isCameraMoving = false);
        // The fixed seed repeats the same 4000 steps, so a failure can be found again. Downs,
        // lifts and held frames come unpaired on purpose, and null stands for a touch beside the
        // board. Moves are applied on the way, so the pieces do not stay where they began.
        Random dice = new(5);
        IEntity?[] things = [_own.Entity, _other.Entity, _enemy.Entity, _far.Entity, null, .. Enumerable.Range(0, 8).Select(i => _battle.Tile(i, i / 2))];
        for (var i = 0; i < 4000; i++)
        {
            var thing = things[dice.Next(things.Length)];
            switch (dice.Next(6))
            {
                case 0: Down(thing); break;
                case 1: Up(thing); break;
                case 2: _fsm.HandleMouseButtonHeldDown(new(dice.Next(300), 0, 0), thing); break;
                case 3: _fsm.HandleMouseScroll(); break;
                case 4: _fsm.HandleOnBackButtonPressed(); break;
                default: Tap(thing); break;
            }
        }
        // A far pull may set the camera moving if a finger is still down. Leaving the state must
        // stop it, or the board would go on following the finger in the next one.
        _fsm.HandleMouseButtonHeldDown(new(900, 0, 0), null);
        _fsm.WaitForPlayerTurnToVisuallyEnd();
        _fsm.NothingSelectedOrWaitForPlayerTurnToVisuallyEnd();
        Assert.IsType<BaseSelectionState>(_fsm.CurrentState, exactMatch: false);
        Assert.False(isCameraMoving);
    }

    /// <summary>
    /// Both halves come at the same position with no frame and no time between them, so neither a
    /// drag nor a long press can come of it.
    /// </summary>
    private void Tap(IEntity? entity)
    {
        Down(entity);
        Up(entity);
    }

    private void Scroll()
    {
        // The wheel counts as turned only during this one call. If it stayed so, later touches
        // would be asked about a wheel that is at rest.
        _touches.IsWheelTurned = true;
        _fsm.HandleMouseScroll();
        _touches.IsWheelTurned = false;
    }

    private void Down(IEntity? entity) => _fsm.HandleMouseButtonDownThisFrame(default, entity);
    /// <summary>
    /// The tile under the entity is handed along as it is at this moment, so a unit that has moved
    /// brings its new tile. Without an entity there is no tile either.
    /// </summary>
    private void Up(IEntity? entity) => _fsm.HandleMouseButtonUpThisFrame(default, entity, entity?.GetMainTile(_battle.State));

    /// <summary>
    /// Choosing a unit also takes its own tile as the selected one and drops the ability; null
    /// clears all three. It returns null because the handlers of the fake have to give a result.
    /// </summary>
    private object? Select(IEntity? unit)
    {
        (_selection.SelectedUnit, _selection.SelectedTile, _selection.SelectedAbility) = (unit, unit?.GetMainTile(_battle.State), null);
        return null;
    }

    /// <summary>
    /// Writes the note before it applies the move, so the order in _moves is the order of the
    /// requests, whatever the battle does in between.
    /// </summary>
    private object? Note(string move, Action? apply)
    {
        _moves.Add(move);
        apply?.Invoke();
        return null;
    }

    /// <summary>
    /// Reads the place from the present state of the battle as column/row, so that a unit and the
    /// tile below it give the same text. It needs an entity that has a place there.
    /// </summary>
    private string Place(object? entity)
    {
        var at = ((IEntity)entity!).GetPosition(_battle.State);
        return $"{at.Column}/{at.Row}";
    }

    /// <summary>
    /// Leaves the start of a touch and the distance for the camera to the real TouchInformation and
    /// puts only the wheel in the hand of the test.
    /// </summary>
    private sealed class Touches : ITouchInformation
    {
        private readonly TouchInformation _pointer = new(30, 1);

        public bool IsWheelTurned { get; set; }
        public Vector3 TouchStartPosition => _pointer.TouchStartPosition;
        public void SetStartPosition(Vector3 position) => _pointer.SetStartPosition(position);
        public bool ShouldMoveCamera(Vector3 position) => _pointer.ShouldMoveCamera(position);
        public bool ShouldMoveCameraWithScrollWheel() => IsWheelTurned;
    }
}
