using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The strength of an ability. Stronger ones take up more of the picture.</summary>
public enum Power { Slight, Strong, Mighty }

// The parts before and after an ability's own animation. First rings and light show the caster and all units that are affected, then the caster acts, the hits follow, and a trace of them stays for a while.
public abstract partial class AbilityMoves
{
    private const float MightyShare = 0.25f, TimeToAim = 0.35f;
    private const int Crowd = 3;

    [Setting] private string _name = "";
    [Setting] private Element _element;
    [Setting] internal EffectType OfEffect = EffectType.None;
    private string? _thing, _sign;

    /// <summary>The move for classes that need no code of their own.</summary>
    private protected Move _move;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => Own ?? _element; set => _element = value; }

    /// <summary>The art of the ability. An effect may have the name of an ability but its own object.</summary>
    private Look Look => OfEffect == EffectType.None ? Looks.Of(_name) : Looks.OfDeeds(OfEffect);

    /// <summary>The element for abilities that change it between hits. The element of all others comes from the content; null for that.</summary>
    protected virtual Element? Own => null;

    /// <summary>The object with which the ability hits, one of <see cref="PropArt.Names"/>. It comes from the content, and is empty for a mere light.</summary>
    protected virtual string Thing => _thing ??= Look.Thing;

    /// <summary>The symbol below the caster at the beginning. The content may name another one than the object that hits.</summary>
    protected virtual string Sign => _sign ??= Look.Sign ?? Thing;

    /// <summary>The animation for targets that <see cref="Show"/> has left out.</summary>
    private Way Way => Look.Way;

    /// <summary>The name by which the sound is chosen.</summary>
    protected virtual string SoundName => _name;

    /// <summary>The event in the caster's clip at which the ability takes effect.</summary>
    protected virtual string Moment => AWeaponAttackAbilityVisualsBase.FIRE_EVENT;
    protected virtual bool Shakes => true;
    protected Power Might { get; private set; }

    /// <summary>Whether hits in groups of their own are played together with the others.</summary>
    protected virtual bool StrikesInnerGroups => false;

    public override void Init(
        IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory, IKalnGameViews views, IVisualBattleQuery query,
        Effects effects, GroupMessage groupQueue, Dictionary<VisualsInputType, object> input, IStateMachineActions stateMachineAction)
    {
        base.Init(stepHandlerFactory, groupHandlerFactory, views, query, effects, groupQueue, input, stateMachineAction);
        if (StrikesInnerGroups) AddBlowsOfInnerGroups();
        _told.Clear();
        _thrownAt = null;
    }

    /// <summary>The ability's own animation. Targets that it leaves out are hit afterwards by the usual animation.</summary>
    protected virtual IEnumerator Show() => _move switch
    {
        Move.Blow => Blow(), Move.Charge => Charge(), Move.Shot => Shot(), Move.Splash => Splash(),
        Move.Salvo => Salvo(), Move.Beam => Beam(), Move.Chain => Chain(), Move.Bombard => Bombard(), Move.Smite => Smite(),
        Move.Flyby => Flyby(), Move.Pulse => Pulse(), Move.Spread => Spread(), Move.Ricochet => Ricochet(),
        Move.Breathe => Breathe(), Move.Reel => Reel(), Move.Bless => Bless(), Move.Curse => Curse(), Move.Aim => Aim(),
        _ => Enumerable.Empty<object>().GetEnumerator(),
    };

    /// <summary>Plays the caster's clip without waiting for it.</summary>
    protected virtual void Animate() => Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();

    /// <summary>Plays the normal attack, for abilities that are attacks with the caster's own weapon.</summary>
    protected void AttackAsAlways() => Utils.Actions.Animate.PlayCasterAbilityAnimationNow(
        Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1 ? ABaseUnitView.AbilityAnimationType.Attack : ABaseUnitView.AbilityAnimationType.Attack2, UnitTimelines.Type.NormalAttack);

    /// <summary>The colour of the rings around units that are harmed.</summary>
    protected virtual Element Harm => Element.Blood;

    /// <summary>Whether the caster first runs to his target and attacks there.</summary>
    protected virtual bool RunsFirst => false;

    /// <summary>Turns the caster to his target at the beginning.</summary>
    protected virtual IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();

    /// <summary>Whether the caster is dead. A prepared ability takes effect all the same.</summary>
    protected bool HasFallen => Caster.IsNullOrDisposed() || Caster.IsDead();

    protected IEnumerator LetGo()
    {
        Animate();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
    }

    /// <summary>Plays a whole ability around <see cref="Show"/>.</summary>
    protected IEnumerator Act()
    {
        var concerned = GetConcerned();
        Might = Weigh(concerned.Count);
        Mark(concerned);
        var isMoment = Might == Power.Mighty && BattleFeel.IsMoment();
        // If the normal attack comes later, the caster must not play an attack without a target here.
        var attacksAfterwards = HitTargets.Count == 0 && HasAttack(RootGroup, RootGroup.EntityId);
        if (HasFallen) ShowSign(Sign, GetInitialTarget());
        else
        {
            yield return TurnToAim();
            if (isMoment) ShowAt(Caster, "dusk");
            ShowAt(Caster, "gather", Might == Power.Mighty ? 1.15f : 0.85f);
            // The sign lies below all units, so it hides none, and disappears when the hits come.
            ShowSign();
            yield return RunsFirst || attacksAfterwards ? Utils.Flow.Wait.WaitForSeconds(TimeToAim) : LetGo();
        }
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(SoundName, Element, HitTargets.Count > 0));
        if (isMoment && GetInitialTarget() is { } aim) Utils.Effects.Camera.LeanTo(Vector3.Lerp(Caster.IsNullOrDisposed() ? aim.Position : Caster.Position, aim.Position, 0.7f), nearer: 0.04f);
        yield return Show();
        HitTargets.RemoveAll(target => !IsLeft(target));
        if (HitTargets.Count > 0)
        {
            var blow = HitTargets[0];
            ShineOnMoved(concerned.FindAll(other => Utils.Stream.Messages.IsBefore(CommonSibling(blow, other.Message), CommonSibling(other.Message, blow))));
            yield return PlayWhatComesBefore(blow);
            yield return Hit();
        }
        ShineOnMoved(concerned);
        concerned.RemoveAll(other => _told.Contains(other.Element));
        yield return this.Reach(concerned, Element);
        foreach (var (_, _, message) in concerned) Heal(message);
        // Effects on the target start with the hit, not when the caster's clip has ended.
        if (RootGroup.GetAllRemaining(null).All(IsSilent)) ExecuteRemainingMessages();
        if (!attacksAfterwards && !HasFallen) yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
    }

    /// <summary>Whether the message contains no action, movement or hit.</summary>
    private static bool IsSilent(IMessage message) => message.Group is { } group
        ? group.Type is not (GroupType.Ability_Power or GroupType.Damage or GroupType.TileDamage) && group.Messages.All(IsSilent)
        : message.Step!.Type is StepType.ReceiveEffect or StepType.LoseEffect or StepType.ActivateEffect or StepType.DeactivateEffect or StepType.UpdateEffect or StepType.ChangeStats or StepType.Info;

    /// <summary>The strength of the ability by its known result. It is the greatest if a unit dies, loses a quarter of its health, or if many are hit.</summary>
    private Power Weigh(int concerned)
    {
        if (HitTargets.Count == 0) return concerned >= Crowd ? Power.Strong : Power.Slight;
        HashSet<EntityId> struck = [];
        foreach (var target in HitTargets)
        {
            struck.Add(target.EntityId);
            if (target.GetStepMessage(StepType.UnitDamaged) is not { } step || !HasArrived(target) || Utils.Board.Units.Get(target) is not { } unit) continue;
            var left = step.Tags.GetValueOrDefault(TagKey.UnitStats_RemainingHealth, unit.Health);
            if (left == 0 || unit.Health - left >= MightyShare * unit.InitialHealth) return Power.Mighty;
        }
        return struck.Count >= Crowd ? Power.Mighty : Power.Strong;
    }

    /// <summary>Draws the player's attention to the affected units while the caster prepares: red rings close around those that are harmed, and green ones around those that are helped.</summary>
    private void Mark(List<(IBoardElementView Element, Concern How, IMessage Message)> concerned)
    {
        if (Caster.IsNullOrDisposed()) return;
        HashSet<Vector3> known = [Caster.Position];
        // Red is reserved for units that are harmed.
        var own = Element == Element.Blood ? Element.Holy : Element;
        foreach (var target in HitTargets)
            if (HasArrived(target)) Aim(Utils.Board.Tiles.Get(target), Element.Blood);
        foreach (var (place, how, _) in concerned) Aim(place, how switch { Concern.Help => Element.Nature, Concern.Harm => Harm, _ => own });
        Aim(InitialTarget, own);

        void Aim(IBoardElementView? place, Element color)
        {
            if (place != null && known.Add(place.Position)) this.ShowAt(place, "aim", color);
        }
    }

    /// <summary>Whether the target is on the board. Asking for a view that is still pending would create it at once, without its arrival.</summary>
    private bool HasArrived(GroupMessage target) => Views.HasUnitView(target.EntityId) || !Views.HasPendingUnitView(target.EntityId);

    /// <summary>Adds the hits of abilities that hit several times, each time in a group of its own.</summary>
    private void AddBlowsOfInnerGroups()
    {
        List<GroupMessage> all = [];
        Visit(MainGroup);
        if (all.Count > HitTargets.Count && HitTargets.TrueForAll(all.Contains))
        {
            HitTargets.Clear();
            HitTargets.AddRange(all);
        }

        void Visit(GroupMessage group)
        {
            foreach (var message in group.Messages)
            {
                if (message.Group is not { } inner) continue;
                if (inner.Type == GroupType.Damage || inner.Type == GroupType.TileDamage && !HasOption(AbilityVisualsOption.IgnoreHitTiles)) all.Add(inner);
                // A new unit may trigger something on its tile, which is no hit of the caster.
                else if (inner.Type is not (GroupType.TileDamage or GroupType.Ability_Power or GroupType.EffectAdditionalHits or GroupType.Effect_Refresh or GroupType.AddUnit)) Visit(inner);
            }
        }
    }

    /// <summary>The group with the hits. For some abilities the main group contains only a movement, and the hits are in a group beside it.</summary>
    protected GroupMessage FindBlows() => RootGroup.GetGroupMessage(
        group => group.Type == GroupType.Ability_AtomicGroup && group.GetGroupMessagesRecursively([GroupType.Damage, GroupType.TileDamage]).Count > 0) ?? RootGroup;

    private IEnumerator Hit()
    {
        var isNear = HitTargets.TrueForAll(target => Utils.Board.Geometry.GetDistance(Caster, Utils.Board.Tiles.Get(target)) <= 1);
        return Way switch
        {
            Way.Beam => Beam(),
            Way.Rain => Bombard(),
            Way.Wave => Wave(),
            _ when isNear => HitTargets.DistinctBy(target => target.EntityId).Count() > 2 ? Sweep() : Blow(),
            _ when HitTargets.Count == 1 => Shot(),
            _ => Salvo(),
        };
    }
}
