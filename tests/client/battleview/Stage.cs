/*
 * Runs the message queue of a battle with the real step and group handlers, while views, HUD,
 * input and queries are fakes. The fakes call the callbacks they are given at once, so playback
 * does not wait for animations. A test puts messages made by Step and Group into Queue, lets time
 * pass with Run, and then reads the calls of the fakes, Logged or TimesIdle. A stage has to be
 * disposed, since it sets a logger that is shared by all.
 */
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace KalnClient.Tests;

/// <summary>The playback of a battle with stand-ins around it: there are no views, and the HUD calls back at once.</summary>
public sealed class Stage : IDisposable
{
    private readonly World _world = new(new(540, 960));

    /// <summary>
    /// The lists are empty rather than null, so code that goes through all views finds nothing to
    /// do.
    /// </summary>
    public readonly Fake<IKalnGameViews> Views = Fake<IKalnGameViews>.New().On("GetTileViews", _ => new List<TileView>())
        .On("GetAllMachineViews", _ => Array.Empty<MachineView>()).On("GetAllUnitViews", _ => Array.Empty<UnitView>()).On("GetAllTiles", _ => new List<TileView>())
        .On("ShowPickUnit", CallSecond).On("ShowRarityCapTransformation", CallSecond);
    /// <summary>
    /// The place of the callback differs: PrepareTurn and StartSpawningUnitsOfTurn have it third,
    /// StartTurn second, CallCallbackInSeconds first. That last one ignores its delay.
    /// </summary>
    public readonly Fake<IKalnGameHud> Hud = Fake<IKalnGameHud>.New().On("PrepareTurn", arguments => Call(arguments[2])).On("StartTurn", CallSecond)
        .On("StartSpawningUnitsOfTurn", arguments => Call(arguments[2])).On("CallCallbackInSeconds", arguments => Call(arguments[0]));
    public readonly Fake<IUnitSelectionFsmStateChanger> Input = Fake<IUnitSelectionFsmStateChanger>.New();
    public readonly Fake<IVisualBattleQuery> Query = Fake<IVisualBattleQuery>.New().On("GetEnemyPlayerIds", _ => new List<EntityId>());
    public readonly Fake<IKalnLogger> Log = Fake<IKalnLogger>.New();
    public readonly MatchView Match = new(0);
    public readonly StepHandlerFactory Steps;
    public readonly GroupHandlerFactory Groups;
    public readonly MessageExecutionQueue Queue;
    /// <summary>
    /// Counts how often the queue has called the idle callback it got in the constructor.
    /// </summary>
    public int TimesIdle;

    public Stage()
    {
        KalnViewLogger.SetLogger(Log.Object);
        var starter = new SceneObject("Routines").Add<CallbackGameObject>();
        var actions = Fake<IStateMachineActions>.New().Object;
        var source = Fake<IGameModeSource>.New().Object;
        // Steps and Groups get the same map, so what one of them notes there is seen by the other.
        EntityToTriggeredEffectVisualsMap visuals = new();
        Steps = new(
            Log.Object, Hud.Object, Input.Object, Views.Object, starter, Match, actions, source, Fake<ITutorialManager>.New().Object, Query.Object,
            Fake<IBattleStatisticQuery>.New().Object, visuals);
        Groups = new(
            Hud.Object, Views.Object, Query.Object, null!, Steps, new(), Input.Object, Match, Fake<ITileFlyouts>.New().Object, starter,
            Fake<IFlyoutManager>.New().Object, Log.Object, source, actions, visuals);
        Queue = new(Log.Object, Groups, Steps, new PeekingStepHandlerFactory(Input.Object, Views.Object), () => TimesIdle++, false);
    }

    public void Run(float seconds)
    {
        // The world moves before the queue in each round, so routines have advanced by the time
        // the queue looks. Run(1) makes ten rounds, and zero seconds make none.
        for (float time = 0; time < seconds; time += 0.1f)
        {
            _world.Step(0.1f);
            Queue.Update();
        }
    }

    /// <summary>
    /// The level may stand at any place among the arguments, but the text has to be the first.
    /// </summary>
    public List<string> Logged(LogLevel level) =>
        [.. Log.Calls.Where(call => call.Operation == "Log" && call.Arguments.Contains(level)).Select(call => (string)call.Arguments[0]!)];

    public static StepMessage Step(StepType type, params (TagKey Key, int Value)[] tags) =>
        new(null, (EntityId)1, type, new(tags.Select(tag => KeyValuePair.Create(tag.Key, tag.Value))));

    public static GroupMessage Group(GroupType type, string? source, params IMessage[] messages) => new(null, (EntityId)1, type, source, null, [.. messages]);

    public void Dispose()
    {
        // The handlers go while logger and world are still there. Without the reset of the logger,
        // later code would go on writing into the fake of this stage.
        Groups.Dispose();
        KalnViewLogger.SetLogger(null);
        _world.Dispose();
    }

    private static object? CallSecond(object?[] arguments) => Call(arguments[1]);

    /// <summary>
    /// The callback has to be an Action without arguments. Null or another type throws here, within
    /// the call that the handler made.
    /// </summary>
    private static object? Call(object? callback)
    {
        ((Action)callback!)();
        return null;
    }
}
