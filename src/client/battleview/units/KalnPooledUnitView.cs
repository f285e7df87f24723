/*
 * Builds the scene objects of one unit from a template, changes their look, and destroys them at
 * the end. The constructor clones the template, leaves it inactive and collects its animators,
 * bones and renderers, on which the other methods then work. KalnUnitViewPool.Get creates a view,
 * resets and shows it, and numbers it among its kind; Release destroys its objects. Colours depend
 * on shared state: whether the unit is active, whether it is captive, and its number. They are
 * written to each renderer's own block, and a flash overwrites them until EndShine restores them.
 */
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>A unit's model with its accessories. "Container" has the position, and the model itself is the innermost node.</summary>
public sealed class KalnPooledUnitView : IDisposable
{
    /// <summary>How much darker units are that have acted. They keep their colours, by which players know them; the ground below them says the rest.</summary>
    private const float Dark = -0.1f;

    /// <summary>The tints of the second and the third unit of a kind, and so on. They are objects already, so that frames don't have to create them.</summary>
    private static readonly object?[] _tones = [null, new Color(1.06f, 0.98f, 0.92f), new Color(0.92f, 1, 1.06f)];

    /// <summary>
    /// Darkness and flashes share one shader property: ShowAsActive writes 0 or -0.1 to it and
    /// Shine its strength. Whichever is written last is seen.
    /// </summary>
    private static readonly int _outlineId = Shader.Id("_Multiple"), _darkId = Shader.Id("_Overbright"), _tintId = Shader.Id("_Color");

    /// <summary>
    /// Each is the parent of the next: container, unitContainer, unitObject. The visible object is
    /// unitObject itself or the proxy that its reference names.
    /// </summary>
    public SceneObject template, container, unitContainer, unitObject, unitVisibleObject;
    public Animator? animator;
    public List<Animator> otherAnimators = [];
    public UnitTimelines? Timelines;
    public UnitVisualElements? VisualElements;
    public UnitMembersReference? UnitMembers;
    public UnitViewAnimationEventReceiver EventReceiver;
    public EffectsToParentRedirector EffectsRedirector;
    public UnitViewPivotPoints? PivotPoints;
    public Transform? RootBone;
    public List<Transform> RootBones = [];
    public SupportedAbilityVisuals? AbilityVisuals;
    public NullableRef<KalnUnitHud> unitStatus = NullableRef<KalnUnitHud>.Null;
    public UnitSelectionVisualization SelectionVisualization;
    public UnitWingsView? Wings;

    /// <summary>The object that receives touches.</summary>
    public readonly SceneObject Body;
    internal readonly Recoil Recoil;
    internal readonly Sidestep Sidestep;
    internal readonly FacesViewer Face;

    private readonly string _unitId;
    /// <summary>
    /// Null if there is no animator, or if it is disabled or has no graph. HasAnimatorParameter
    /// then says yes to each name, because null is not false.
    /// </summary>
    private readonly HashSet<string>? _availableAnimatorParameterNames;
    private readonly Renderer[] _renderers;
    private readonly Art.UnitRig[] _figures;
    /// <summary>
    /// The unit counts as active from the start, so it isn't darkened before ShowAsActive is
    /// called.
    /// </summary>
    private bool _initialized, _isDisposed, _isActive = true;

    public KalnPooledUnitView(
        SceneObject template, KalnUnitHudsContainer unitHudsContainer, UnitSelectionVisualization? selectionTemplate, Transform defaultParent, float hudYOffset, string unitId)
    {
        (this.template, _unitId) = (template, unitId);
        container = Child("Container", defaultParent);
        unitContainer = Child("UnitContainer", container.Transform);
        unitObject = unitVisibleObject = EngineObject.Clone(template);
        // Stays inactive until Show, so nobody sees the model while it is put together.
        unitObject.SetActive(false);
        unitObject.Transform.SetParent(unitContainer.Transform, false);
        var (reference, variation) = (unitObject.Get<UnitProxyReference>(), unitObject.Get<ShowVariation>());
        // The choice has to be made before GetSelection is asked for it. The chosen variation can
        // become the proxy and thus the object in which the searches below look for the animator
        // and the bones.
        variation?.MakeSelection();
        if (reference is { GetProxyFromVariationComponent: true } && variation?.GetSelection() is { } shown) reference.UnitProxyObject = shown;
        if (reference?.UnitProxyObject is { } proxy) unitVisibleObject = proxy;
        // Comes before the components are collected, so that the searches below also find what
        // this may add to the model.
        ModelParts.Complete(unitObject);

        // A reference to an animator takes precedence over one on the visible object itself. Both
        // may be missing, and then the field is null.
        animator = unitVisibleObject.Get<AnimatorReference>()?.Animator ?? unitVisibleObject.Get<Animator>();
        // The clone is still inactive, so the search has to include inactive objects. The main
        // animator is left out because it is handled on its own, for example when the battle
        // pauses.
        otherAnimators.AddRange(unitVisibleObject.GetInChildren<Animator>(inactive: true).Where(other => other != animator));
        if (animator is { Enabled: false })
            KalnViewLogger.Log($"Animator is disabled on {animator.SceneObject.Name}! This should never happen, available parameter names could not be cached.", LogLevel.Error);
        else if (animator?.Graph is { } graph) _availableAnimatorParameterNames = [.. graph.Parameters.Select(parameter => parameter.Name)];
        // Sits one level below unitContainer on purpose. It turns its own object and reads the
        // unit's direction from the parent; on the same node it would change the very direction
        // that it reads.
        Face = unitObject.Add<FacesViewer>();
        (Face.Facing, Face.Animator, Face.IsGun) = (unitContainer.Transform, animator, Art.UnitArt.Look(unitId).Trade == Art.Trade.Gun);
        Recoil = unitContainer.Add<Recoil>();
        _figures = unitObject.GetInChildren<Art.UnitRig>(inactive: true);
        (Recoil.Animator, Recoil.Figures) = (animator, _figures);
        Sidestep = unitContainer.Add<Sidestep>();
        Sidestep.Figures = _figures;
        foreach (var figure in _figures) figure.Facing = unitContainer.Transform;
        // Beasts get no rigs here, so their heads are not turned to the player, and the stricter
        // limit for idle figures on their reversed side doesn't apply to them.
        if (Art.UnitArt.Look(unitId).Plan != Art.Plan.Beast) Face.Rigs = _figures;
        Timelines = unitVisibleObject.Get<UnitTimelines>();
        VisualElements = unitVisibleObject.Get<UnitVisualElements>();
        PivotPoints = unitVisibleObject.Get<UnitViewPivotPoints>();
        UnitMembers = unitObject.Get<UnitMembersReference>();
        var body = animator?.SceneObject ?? unitVisibleObject;
        EventReceiver = body.GetOrAddComponent<UnitViewAnimationEventReceiver>();
        EffectsRedirector = body.GetOrAddComponent<EffectsToParentRedirector>();
        // The case of the names matters. Several bones may match, and RootBone is then the first
        // of them.
        if (PivotPoints?.Base is { } ground) RootBones.AddRange(ground.Where(bone => bone.SceneObject.Name.EndsWith("Root_M", StringComparison.Ordinal)));
        if (RootBones.Count == 0) Log.Write(LogKind.Error, "Could not find any root bones on unit: " + unitId);
        // Null if no bone was found. This is logged but doesn't stop the creation, so users of
        // RootBone have to expect it.
        RootBone = RootBones.FirstOrDefault();
        SkinnedMeshRenderers.AddRange(unitVisibleObject.GetInChildren<SkinnedMeshRenderer>(inactive: true));
        // The shadow on the ground is left out, because outlines, darkness, flashes and tints are
        // meant for the figure alone.
        _renderers = [.. unitObject.GetInChildren<Renderer>(inactive: true).Where(renderer => renderer.SceneObject.Name != "Blob_Shadow")];
        // Hangs beside the model and not in it, so AUnitView can switch off touches for a dying
        // unit while its animation goes on.
        Body = Child("Body", container.Transform);
        Body.Add<FigureCollider>().Renderers = unitObject.GetInChildren<SkinnedMeshRenderer>(inactive: true);
        UnitMembers?.Init();
        AbilityVisuals = unitObject.Get<SupportedAbilityVisuals>();
        // A template without visuals of its own gets them from the catalogue by the unit's ID.
        // Init below runs in both cases, and has to come after the catalogue.
        if (AbilityVisuals == null)
        {
            AbilityVisuals = unitObject.Add<SupportedAbilityVisuals>();
            AbilityVisuals.UseCatalog(unitId);
        }
        AbilityVisuals.Init(unitContainer.Transform);
        Wings = unitObject.Get<UnitWingsView>();

        // Without a container for bars, or if it returns none, unitStatus stays empty, and its
        // users have to check the value.
        if (unitHudsContainer?.GetNewUnitHud(hudYOffset) is { } hud)
        {
            unitStatus = new(hud);
            Sidestep.Bars = hud;
            hud.SceneObject.SetActive(false);
        }
        // Hangs on the container, which isn't turned with the unit. TurnTo and SetRotation change
        // unitContainer only.
        SelectionVisualization = EngineObject.Clone(selectionTemplate!, container.Transform)!;
        SelectionVisualization.Transform.LocalPosition = default;

        static SceneObject Child(string name, Transform parent)
        {
            var child = new SceneObject(name);
            child.Transform.SetParent(parent, false);
            return child;
        }
    }

    public Transform Transform => unitContainer.Transform;
    public Transform ContainerTransform => container.Transform;
    public Transform ObjectTransform => unitObject.Transform;
    public List<SkinnedMeshRenderer> SkinnedMeshRenderers { get; } = [];

    public void Show()
    {
        unitObject.SetActive(true);
        unitStatus.Value?.SceneObject.SetActive(true);
        // Later calls only make the model and its bar visible again. The timelines and members are
        // set up once, after the model has been activated.
        if (_initialized) return;
        _initialized = true;
        Timelines?.Init(_unitId);
        UnitMembers?.InitUnit(_unitId);
    }

    /// <summary>Restores the values of the template.</summary>
    public void Reset()
    {
        Copy(template.Transform, unitObject.Transform);
        container.SetActive(true);
        // Has to follow the copying, which has just brought along the template's own position. The
        // place on the board belongs to the container.
        unitObject.Transform.LocalPosition = default;

        static void Copy(Transform from, Transform to)
        {
            (to.LocalPosition, to.LocalScale, to.LocalRotation) = (from.LocalPosition, from.LocalScale, from.LocalRotation);
            // Children are paired by their index, and the smaller count is the limit. With 3
            // children in the template and 5 in the clone, the first 3 are restored and the others
            // keep their values.
            for (var i = 0; i < Math.Min(from.ChildCount, to.ChildCount); i++) Copy(from.Child(i), to.Child(i));
        }
    }

    /// <summary>Returns true if the names are unknown.</summary>
    public bool HasAnimatorParameter(string name) => _availableAnimatorParameterNames?.Contains(name) != false;
    public void InjectStaticTimelineBindings(SceneObject gameCamera) => Timelines?.InjectStaticTimelineBindings(gameCamera);

    /// <summary>Starts at a random time, so that units of the same kind don't move in step.</summary>
    public void SetRandomAnimationTime()
    {
        // Plays the state that is current anyway, so just the time within it changes.
        if (animator is { Ready: true }) animator.Play(animator.Current.Hash, Rng.Value());
    }

    public void ChangeOutline(float outlineMultiplier) => SetFloatOnAllRenderersExceptBlobShadow(_outlineId, outlineMultiplier);

    /// <summary>Shows or hides the ring in the colour of the unit's side.</summary>
    public void ShowPlace(bool isThere) => SelectionVisualization.SceneObject.SetActive(isThere);

    public void ShowSide(bool isFriend)
    {
        // An item on the ground belongs to no side.
        SelectionVisualization.ShowSide(isFriend || KalnVisuals.IsPowerUp(_unitId));
        // Brings back a ring that was hidden before, also when a unit changes its owner. Whoever
        // wants it hidden has to call ShowPlace again afterwards.
        ShowPlace(true);
        Art.SideArt.Surround(_renderers, isFriend);
        Art.UnitArt.FightFor(unitObject, isFriend);
    }

    /// <summary>Whether players look at the unit now. Others don't hide it then.</summary>
    public bool StandsOut { get; set; }

    public void ShowAsActive(bool isActive)
    {
        // Stored before the renderers are written, because Shade reads it.
        _isActive = isActive;
        SelectionVisualization.Dim(!isActive);
        SetFloatOnAllRenderersExceptBlobShadow(_darkId, Shade);
    }

    /// <summary>Whether the unit stands in a cage. Its figures keep their weapons between the bars, and don't get dark behind them.</summary>
    public bool IsCaptive
    {
        get;
        set
        {
            // Has to be stored first, since Shade asks this property. On release from the cage, a
            // unit that has acted becomes dark at that moment.
            field = value;
            foreach (var figure in _figures) figure.IsCaptive = value;
            SetFloatOnAllRenderersExceptBlobShadow(_darkId, Shade);
        }
    }

    /// <summary>
    /// Captivity wins: an inactive captive gets 0, and an inactive free unit gets -0.1.
    /// </summary>
    private float Shade => _isActive || IsCaptive ? 0 : Dark;

    /// <summary>When a hit last let the body flash.</summary>
    internal float FlashedAt { get; set; } = float.MinValue;

    /// <param name="white">The strength from 0 to 1. It is passed as an object that exists already, so that frames don't have to create one.</param>
    internal void Shine(object white, object tint)
    {
        if (_isDisposed) return;
        foreach (var renderer in _renderers)
        {
            // Skips renderers that have been destroyed, and materials without the property, which
            // couldn't show the flash.
            if (renderer == null || renderer.SharedMaterial?.Has(_darkId) != true) continue;
            (renderer.Block[_darkId], renderer.Block[_tintId]) = (white, tint);
        }
    }

    internal void EndShine()
    {
        if (_isDisposed) return;
        foreach (var renderer in _renderers)
        {
            if (renderer == null || renderer.SharedMaterial?.Has(_darkId) != true) continue;
            // Writes the shade and not simply 0, because a unit that has acted must be dark again
            // after the flash.
            renderer.Block[_darkId] = Shade;
            Tint(renderer);
        }
    }

    /// <summary>Which one of its kind the unit is, from 0 on. Each has another stance and tone.</summary>
    internal int Number
    {
        get;
        set
        {
            // Stored before the loops, because Tint reads it. A first unit keeps the default 0,
            // which has no tint.
            field = value;
            foreach (var figure in _figures) figure.Number = value;
            foreach (var renderer in _renderers) Tint(renderer);
        }
    }

    private void Tint(Renderer renderer)
    {
        // The tones repeat after three units: number 1 gets the second entry, and number 3 gets
        // the first again, which is null and removes the tint. Renderers with another material
        // keep their own colours.
        if (renderer.SharedMaterial == Art.Materials.Unit && _tones[Number % _tones.Length] is { } tone) renderer.Block[_tintId] = tone;
        else renderer.Block.Remove(_tintId);
    }

    public MeshAlphaAnimation? GetFadeEffect() => VisualElements?.FadeEffect;

    public void LookAt(IBoardElementView other)
    {
        // Null is ignored here, while LookAwayFrom needs an element.
        if (other != null) LookAt(other.Transform!.Position);
    }

    public void LookAwayFrom(IBoardElementView other) => TurnTo(Transform.Position - other.Transform!.Position);
    public void LookAt(Vector3 position) => TurnTo(position - Transform.Position);

    public void SetRotation(float degrees)
    {
        if (!_isDisposed) Transform.Rotation = Turn.About(Vector3.UnitY, degrees);
    }

    public void Dispose()
    {
        // From now on turning and flashing do nothing. The scene objects still exist until the
        // pool's Release destroys them.
        _isDisposed = true;
        if (KalnMeta.MemoryGameConfigToggles.disposeMeshAlphaAnimationTween) GetFadeEffect()?.Dispose();
        unitStatus.Value?.ReturnToPool();
    }

    internal bool IsTwinOf(KalnPooledUnitView other) => other._unitId == _unitId && other.Number == Number;

    public override string ToString() => $"KalnPooledUnitView({_unitId})";

    private void TurnTo(Vector3 direction)
    {
        // Differences in height are dropped, so that the unit stays upright.
        direction.Y = 0;
        // A place straight above or at the unit leaves no direction, and the unit keeps its
        // rotation. The limit is a squared length, so it stands for a distance of 0.0001.
        if (!_isDisposed && direction.LengthSquared() > 1e-8f) Transform.Rotation = Turn.Towards(direction);
    }

    private void SetFloatOnAllRenderersExceptBlobShadow(int property, float value)
    {
        foreach (var renderer in _renderers)
        {
            // Changes the block of this renderer and not the shared material, which would recolour
            // other units as well.
            if (renderer != null && renderer.SharedMaterial?.Has(property) == true) renderer.Block[property] = value;
        }
    }
}

/// <summary>Creates the views of a battle's units and destroys them at its end. Views are not kept for later battles.</summary>
public sealed class KalnUnitViewPool(GameViewSetup gameViewSetup, KalnUnitHudsContainer unitHudsContainer, GameCamera gameCamera)
{
    private readonly GameViewSetup _gameViewSetup = gameViewSetup;
    private readonly KalnUnitHudsContainer _unitHudsContainer = unitHudsContainer;
    private readonly SceneObject _cameraGo = gameCamera.SceneObject, _home = new("UnitPool");
    /// <summary>
    /// The views that exist now. New ones are compared with them to find a free number, so a
    /// released number can be given out again.
    /// </summary>
    private readonly List<KalnPooledUnitView> _views = [];
    private bool _destroyed;

    public KalnPooledUnitView Get(SceneObject template, float unitHudYOffset, string unitId)
    {
        KalnPooledUnitView view = new(template, _unitHudsContainer, _gameViewSetup.kalnUnitSelectionVisualization, _home.Transform, unitHudYOffset, unitId);
        view.Reset();
        view.Show();
        view.InjectStaticTimelineBindings(_cameraGo);
        while (_views.Exists(view.IsTwinOf)) view.Number++;
        // Has to come after the numbering. In the list, the view would be its own twin under each
        // number, and the loop above would never end.
        _views.Add(view);
        return view;
    }

    public void Release(KalnPooledUnitView? view, bool removeFromList = true)
    {
        if (view == null) return;
        // Destroy passes false because it is just going through this list, and a removal would
        // break its loop with an exception.
        if (removeFromList) _views.Remove(view);
        // Pooled effects have to leave the container before it is destroyed, or they would be lost
        // with it.
        EffectPool.ReleaseChildEffects(view.container);
        view.unitStatus.Value?.ReturnToPool();
        // Afterwards nobody reaches the returned bar through this view.
        view.unitStatus = NullableRef<KalnUnitHud>.Null;
        EngineObject.Destroy(view.container);
    }

    public void Destroy()
    {
        if (_destroyed) return;
        _destroyed = true;
        foreach (var view in _views) Release(view, removeFromList: false);
        _views.Clear();
        // The containers were created below this object, so it goes last, after the effects and
        // bars have been returned.
        EngineObject.Destroy(_home);
    }
}
