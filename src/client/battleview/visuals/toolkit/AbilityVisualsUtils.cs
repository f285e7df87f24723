/*
 * Bundles the tools with which a visual works: actions, board queries, effects, flow control, the
 * message stream and maths. The constructor creates one AbilityVisualsUtilsSharedReferences and
 * gives it to the modules, which reach the views, the query and each other through it. The visual
 * itself is not known at that time, so SetContext has to be called before a module uses Context,
 * AbilityContext or EffectContext. Because the modules hold the same shared object, that one call
 * reaches them all.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The tools of a visual, grouped by themes.</summary>
public sealed partial class AbilityVisualsUtils
{
    public readonly SActions Actions;
    public readonly SBoard Board;
    public readonly SEffects Effects;
    public readonly SFlow Flow;
    public readonly SStream Stream;
    public readonly SMath Math;
    /// <summary>
    /// The one object behind the modules. SetContext changes its fields and never replaces it, as
    /// the modules keep their reference.
    /// </summary>
    private readonly AbilityVisualsUtilsSharedReferences _shared;

    /// <summary>Visuals that play no messages need only views and effects.</summary>
    public AbilityVisualsUtils(
        IKalnGameViews views, IVisualBattleQuery? query, Effects effects, IQueueableStepHandlerFactory? stepHandlerFactory,
        IQueueableGroupHandlerFactory? groupHandlerFactory, IStateMachineActions? stateMachineActions)
    {
        // Must come first, since the modules receive it in their constructors. At this point its
        // Context and AbilityContext are still null, so a module's constructor must not read them.
        _shared = new() { Views = views, Query = query, Effects = effects, Utils = this, StateMachineActions = stateMachineActions! };
        Math = new(_shared);
        Actions = new()
        {
            Animate = new(_shared), Attack = new(_shared), Death = new(_shared), Move = new(_shared), Spawn = new(_shared), Rotate = new(_shared),
            Flyout = new(_shared),
        };
        Board = new() { Geometry = new(_shared), Paths = new(_shared), Units = new(_shared), Tiles = new(_shared) };
        Effects = new(_shared);
        // The two factories go only to Execute and Tools. They may be null for visuals without
        // messages.
        Flow = new()
        {
            Execute = new(_shared, stepHandlerFactory, groupHandlerFactory), Tools = new(_shared, stepHandlerFactory, groupHandlerFactory), Wait = new(_shared),
        };
        Stream = new() { Info = new(_shared), Messages = new(_shared) };
    }

    /// <summary>Sets the visual to which the tools belong, once for each of its possible types.</summary>
    public void SetContext(AbilityVisualsActions context, AbilityVisualsBase? abilityContext, ATriggeredEffectVisualsBase? effectContext) =>
        (_shared.Context, _shared.AbilityContext, _shared.EffectContext) = (context, abilityContext!, effectContext);

    /// <summary>
    /// A struct that just groups references: a copy of it still leads to the same modules. A new
    /// module needs a field here and an entry in the constructor's initializer, or it stays null.
    /// </summary>
    public struct SActions
    {
        public AnimateActions Animate;
        public AttackActions Attack;
        public MoveActions Move;
        public SpawnActions Spawn;
        public RotateActions Rotate;
        public DeathActions Death;
        public FlyoutActions Flyout;
    }

    public struct SBoard
    {
        public BoardGeometry Geometry;
        public BoardTiles Tiles;
        public BoardUnits Units;
        public BoardPaths Paths;
    }

    /// <summary>
    /// A class and not a struct like the other groups, because it is a module too:
    /// AddNewMaterialToRenderer needs Shared.
    /// </summary>
    public sealed class SEffects(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        /// <summary>
        /// Field initializers run before the base constructor, so these take the constructor's
        /// parameter and not the inherited Shared field.
        /// </summary>
        public readonly GeneralEffects General = new(shared);
        public readonly CameraEffects Camera = new(shared);
        public readonly SoundEffects Sound = new(shared);
        public readonly FadeEffects Fade = new(shared);
        public readonly InstantiateEffects Instantiate = new(shared);
        public readonly ParticleEffects Particles = new(shared);
        public readonly Projectiles Projectiles = new(shared);
        public readonly VisualElements VisualElements = new(shared);
        public readonly UIEffects UI = new(shared);

        /// <summary>Adds a copy of the material to the renderer. It is destroyed together with the visual.</summary>
        public Material AddNewMaterialToRenderer(Renderer meshRenderer, Material newMaterial)
        {
            // The caller gets this copy back and can change it without touching the material that
            // was passed in.
            var copy = EngineObject.Clone(newMaterial);
            // Needs the context, so this method works only after SetContext.
            Shared.Context.ObjectsToDispose.Add(copy);
            // Assigns a new array with the copy at the end, so the existing materials keep their
            // indexes: a renderer with two gets a third at index 2. A second call adds another
            // one.
            meshRenderer.SharedMaterials = [.. meshRenderer.SharedMaterials, copy];
            return copy;
        }
    }

    public struct SFlow
    {
        public FlowExecute Execute;
        public FlowWait Wait;
        public FlowTools Tools;
    }

    public struct SStream
    {
        public StreamMessages Messages;
        public StreamInfo Info;
    }

    /// <summary>
    /// The values rise with the strength of the shake.
    /// </summary>
    public enum CameraShake { None = 0, Minor = 1, Default = 2, Critical = 3 }
    public enum BoardEdge { Left = 0, Right = 1, Bottom = 2, Top = 3 }
    public record struct Line(Vector3 Start, Vector3 End);

    /// <param name="MaxDistance">The greatest distance, which is 0 without messages.</param>
    public sealed record MessagesByDistance(int MaxDistance, SortedDictionary<int, List<IMessage>> Messages);
}

/// <summary>The objects that the modules of a visual's tools share.</summary>
public sealed class AbilityVisualsUtilsSharedReferences
{
    public IKalnGameViews Views = null!;
    /// <summary>
    /// Null for visuals that play no messages.
    /// </summary>
    public IVisualBattleQuery? Query;
    public Effects Effects = null!;
    public AbilityVisualsUtils Utils = null!;
    /// <summary>
    /// Stays null if SetContext was given no ability, although the type doesn't say so. Code that
    /// also serves effects should go through Context.
    /// </summary>
    public AbilityVisualsBase AbilityContext = null!;
    public ATriggeredEffectVisualsBase? EffectContext;
    public AbilityVisualsActions Context = null!;
    public IStateMachineActions StateMachineActions = null!;

    /// <summary>Returns the visual as a certain type, for modules that need it.</summary>
    public bool TryGetCustomContext<T>(out T? context, bool logNotFound) where T : class
    {
        // Gives null both for a context of another type and for one that isn't set yet; in either
        // case the method returns false.
        context = Context as T;
        if (context == null && logNotFound)
        {
            // A warning and no exception, so the caller has to check the result. Callers for whom
            // a miss is normal pass false for logNotFound.
            KalnViewLogger.Log($"TryGetCustomContext: {Context} does not extend {typeof(T).Name}", LogTopic.BattleVisuals, LogLevel.Warning);
        }
        return context != null;
    }
}

/// <summary>
/// Base of the tool modules. Its properties look into Shared at each access and store nothing, so a
/// module made before SetContext sees the visual that is set later.
/// </summary>
public abstract class AAbilityVisualsUtilsModule(AbilityVisualsUtilsSharedReferences shared)
{
    protected readonly AbilityVisualsUtilsSharedReferences Shared = shared;

    protected IKalnGameViews Views => Shared.Views;
    protected AbilityVisualsUtils Utils => Shared.Utils;
    /// <summary>
    /// The "!" only silences the compiler: without a query this is null, so modules that use it
    /// belong to visuals with messages.
    /// </summary>
    protected IVisualBattleQuery Query => Shared.Query!;

    /// <summary>The unit that uses the ability. This fails for visuals that don't belong to an ability.</summary>
    protected AUnitView Caster => Shared.AbilityContext.Caster;
    /// <summary>
    /// Null when the caster is missing or disposed, so callers can test one value. The ability
    /// context itself must be set, because Caster is read first.
    /// </summary>
    protected Vector3? CasterPosition => Caster.IsNullOrDisposed() ? null : Caster.Transform.Position;
    /// <summary>
    /// Comes from Context and not from AbilityContext, so it can also be used where no ability is
    /// involved.
    /// </summary>
    protected AUnitView? DefaultUnit => Shared.Context.DefaultUnit;

    /// <summary>The same as <see cref="AbilityVisualsActions.SetStatus"/>, for a module.</summary>
    [SuppressMessage("Style", "IDE0060", Justification = "What the ability does is known by then.")]
    public void SetStatus(Func<string> status) { }
}
