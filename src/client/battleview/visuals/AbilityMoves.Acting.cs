using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>How much an ability weighs: the mightier, the more of the picture belongs to it.</summary>
public enum Power { Slight, Strong, Mighty }

// What comes before and after the moves. An ability has four parts: rings and gathered light show who acts and who is concerned, the caster lets go, the blows
// land, and something of them stays for a while.
public abstract partial class AbilityMoves
{
    private const float MightyShare = 0.25f, TimeToAim = 0.35f;
    private const int Crowd = 3;

    [FromView] private string _name = "";
    [FromView] private Element _element;
    [FromView] internal EffectType OfEffect = EffectType.None;
    private string? _thing, _sign;

    /// <summary>For classes of a single line, which need not override anything.</summary>
    private protected Move _move;

    public string Name { get => _name; set => _name = value; }
    public Element Element { get => Own ?? _element; set => _element = value; }

    /// <summary>An effect may have the name of an ability, and still strike with something else.</summary>
    private Look Look => OfEffect == EffectType.None ? Looks.Of(_name) : Looks.OfDeeds(OfEffect);

    /// <summary>For abilities whose element is another one from blow to blow. That of all others is said by their content.</summary>
    protected virtual Element? Own => null;

    /// <summary>What it strikes with, of <see cref="PropArt.Names"/>. Its content says it; "" for bare light.</summary>
    protected virtual string Thing => _thing ??= Look.Thing;

    /// <summary>What lies below the caster while he makes ready: what its content says, also where it strikes with something else.</summary>
    protected virtual string Sign => _sign ??= Look.Sign ?? Thing;

    /// <summary>For whoever <see cref="Show"/> has not struck.</summary>
    private Way Way => Look.Way;

    /// <summary>By whose words its sound is chosen.</summary>
    protected virtual string SoundName => _name;

    /// <summary>The event of the caster's clip at which he lets go.</summary>
    protected virtual string Moment => AWeaponAttackAbilityVisualsBase.FIRE_EVENT;
    protected virtual bool Shakes => true;
    protected Power Might { get; private set; }

    /// <summary>Whether blows in groups of their own are struck with the others.</summary>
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

    /// <summary>What is particular about an ability. Whom it does not strike is struck afterwards as the ability's name says.</summary>
    protected virtual IEnumerator Show() => _move switch
    {
        Move.Blow => Blow(), Move.Charge => Charge(), Move.Shot => Shot(), Move.Splash => Splash(),
        Move.Salvo => Salvo(), Move.Beam => Beam(), Move.Chain => Chain(), Move.Bombard => Bombard(), Move.Smite => Smite(),
        Move.Flyby => Flyby(), Move.Pulse => Pulse(), Move.Spread => Spread(), Move.Ricochet => Ricochet(),
        Move.Breathe => Breathe(), Move.Reel => Reel(), Move.Bless => Bless(), Move.Curse => Curse(), Move.Aim => Aim(),
        _ => Enumerable.Empty<object>().GetEnumerator(),
    };

    /// <summary>The clip that the caster plays. Nothing is waited for.</summary>
    protected virtual void Animate() => Utils.Actions.Animate.PlayCasterActiveAbilityAnimationNow();

    /// <summary>For abilities that are a blow or shot with the caster's own weapon.</summary>
    protected void AttackAsAlways() => Utils.Actions.Animate.PlayCasterAbilityAnimationNow(
        Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1 ? ABaseUnitView.AbilityAnimationType.Attack : ABaseUnitView.AbilityAnimationType.Attack2, UnitTimelines.Type.NormalAttack);

    /// <summary>Of the rings around those who lose something by it.</summary>
    protected virtual Element Harm => Element.Blood;

    /// <summary>Whoever runs to his victim strikes there, and not at the air before.</summary>
    protected virtual bool RunsFirst => false;

    /// <summary>Whom the caster looks at as he makes ready.</summary>
    protected virtual IEnumerator TurnToAim() => Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();

    /// <summary>What somebody has prepared comes even when he has fallen meanwhile.</summary>
    protected bool HasFallen => Caster.IsNullOrDisposed() || Caster.IsDead();

    protected IEnumerator LetGo()
    {
        Animate();
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, Moment, delay1Frame: true);
    }

    /// <summary>The whole of an ability that somebody uses, around <see cref="Show"/>.</summary>
    protected IEnumerator Act()
    {
        var concerned = GetConcerned();
        Might = Weigh(concerned.Count);
        Mark(concerned);
        var isMoment = Might == Power.Mighty && BattleFeel.IsMoment();
        // Whoever attacks as always only then would strike at the air before.
        var attacksAfterwards = HitTargets.Count == 0 && HasAttack(RootGroup, RootGroup.EntityId);
        if (HasFallen) ShowSign(Sign, GetInitialTarget());
        else
        {
            yield return TurnToAim();
            if (isMoment) ShowAt(Caster, "dusk");
            ShowAt(Caster, "gather", Might == Power.Mighty ? 1.15f : 0.85f);
            // Below all who stand there: it hides nobody, and is gone when the blows land.
            ShowSign();
            yield return RunsFirst || attacksAfterwards ? Utils.Flow.Wait.WaitForSeconds(TimeToAim) : LetGo();
        }
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(SoundName, Element, HitTargets.Count > 0));
        if (isMoment && GetInitialTarget() is { } aim) Utils.Effects.Camera.LeanTo(Vector3.Lerp(Caster.IsNullOrDisposed() ? aim.Position : Caster.Position, aim.Position, 0.7f));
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
        // What it leaves in somebody comes with the blow, and not when the caster has lowered his arm.
        if (RootGroup.GetAllRemaining(null).All(IsSilent)) ExecuteRemainingMessages();
        if (!attacksAfterwards && !HasFallen) yield return Utils.Flow.Wait.WaitForCasterAbilityAnimationToFinish();
    }

    /// <summary>Nobody acts, moves or is struck by it.</summary>
    private static bool IsSilent(IMessage message) => message.Group is { } group
        ? group.Type is not (GroupType.Ability_Power or GroupType.Damage or GroupType.TileDamage) && group.Messages.All(IsSilent)
        : message.Step!.Type is StepType.ReceiveEffect or StepType.LoseEffect or StepType.ActivateEffect or StepType.DeactivateEffect or StepType.UpdateEffect or StepType.ChangeStats or StepType.Info;

    /// <summary>By what it will do, which is known already: mighty is what kills, takes a quarter of somebody's health, or reaches many.</summary>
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

    /// <summary>Where the eye should go while the caster makes ready: red rings close around those who will suffer, green ones around those whom it helps.</summary>
    private void Mark(List<(IBoardElementView Element, Concern How, IMessage Message)> concerned)
    {
        if (Caster.IsNullOrDisposed()) return;
        HashSet<Vector3> known = [Caster.Position];
        // Red is for those who suffer.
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

    /// <summary>Whoever is asked for before he has joined is put on the board at once, without being shown to come.</summary>
    private bool HasArrived(GroupMessage target) => Views.HasUnitView(target.EntityId) || !Views.HasPendingUnitView(target.EntityId);

    /// <summary>Some abilities strike several times, each in a group of its own.</summary>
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
                // Whoever arrives may tread on something: that is not the caster's blow.
                else if (inner.Type is not (GroupType.TileDamage or GroupType.Ability_Power or GroupType.EffectAdditionalHits or GroupType.Effect_Refresh or GroupType.AddUnit)) Visit(inner);
            }
        }
    }

    /// <summary>Many abilities strike within one group. In others this group only moves somebody, and the blows stand beside it.</summary>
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
