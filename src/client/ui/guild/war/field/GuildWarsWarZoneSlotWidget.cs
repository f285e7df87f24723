using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A line-up in a part of a zone: its remaining units, and the button to attack or edit it.</summary>
public sealed class GuildWarsWarZoneSlotWidget : PoolableWidget
{
    public enum Way { Look = 0, Attack = 1, Edit = 2 }

    /// <param name="SlotIndex">The index of the line-up, from 0.</param>
    /// <param name="Attacker">The member who is attacking the line-up now; null for none.</param>
    /// <param name="DefeatedBy">The name of the member who has defeated the line-up; null when that member has left the guild.</param>
    /// <param name="Cap">The rarity at which the line-up's units are capped; null for none.</param>
    /// <param name="Attacks">The number of attacks that have weakened the line-up.</param>
    /// <param name="Weaker">How much these attacks have weakened the line-up, in percent.</param>
    /// <param name="IsGrey">Whether the button is grey. A tap on it then tells why.</param>
    /// <param name="WhyNot">Gets the reason why the button is grey, for its tooltip.</param>
    /// <param name="Attempts">The number of attacks on the line-up, with any result.</param>
    public sealed record ViewData(
        int SlotIndex, List<UnitModelWithHealth> Units, UnitModelWithHealth? Machine, int Power, int Points, bool IsDefeated, GuildMemberDto? Attacker, string? DefeatedBy, Rarity? Cap, int Attacks, int Weaker, Way Way, bool IsGrey,
        Func<Action<Localize>?> WhyNot, Action<SceneObject> OnTapped, Action<SceneObject> OnPointsTapped, int Attempts);

    internal const string ButtonName = "LineUpAct";
    private const float FaceSize = 86, HealthHeight = 24, AttackerSize = 76, SecondsToAppear = 0.5f, SecondsBetween = 0.1f;
    private const int Faces = GuildWarsDefence.Places + 1;

    private readonly (Image Face, Image Frame, RectProgressBar Health)[] _faces = new (Image, Image, RectProgressBar)[Faces];
    private ViewData _data = null!;
    private Image _plate = null!, _check = null!, _busy = null!, _frame = null!;
    private TextLabel _number = null!, _state = null!;
    private HorizontalLayout _fought = null!, _facts = null!;
    private Fact _power = null!, _points = null!, _cap = null!, _debuff = null!, _attempts = null!;
    private Button _act = null!;
    private RectTransform _attackerPlace = null!;
    private PlayerAvatarWidget? _attacker;
    private CanvasGroup _group = null!;
    private Tween? _appearing;

    /// <summary>Fades the line-up in. The line-ups appear one after the other.</summary>
    public void Appear()
    {
        _group.Alpha = 0;
        _appearing = Tween.Flow((_data.SlotIndex * SecondsBetween, Tween.To(_group, () => _group.Alpha, alpha => _group.Alpha = alpha, 1f, SecondsToAppear)));
    }

    public override void ReturnToPool()
    {
        _appearing?.Destroy();
        (_appearing, _attacker, _group.Alpha) = (null, null, 1);
        base.ReturnToPool();
    }

    public void Show(ViewData data)
    {
        _data = data;
        SceneObject.Name = $"LineUp{data.SlotIndex + 1}";
        this.Style(data.IsDefeated ? "line.off" : data.Way == Way.Attack && !data.IsGrey ? "line.legendary" : "line");
        _plate.Style(data.IsDefeated ? "plate.dark" : data.Way == Way.Attack ? "plate.enemy" : "plate.rare");
        _frame.SceneObject.SetActive(data.Cap != null);
        if (data.Cap is { } rarity) _frame.Style($"frame.{rarity}".ToLowerInvariant());
        _check.SceneObject.SetActive(data.IsDefeated);
        _number.Text = data.IsDefeated ? "" : Numbers.Write(data.SlotIndex + 1);
        for (var i = 0; i < Faces; i++)
        {
            var unit = UnitAt(i);
            var (face, frame, health) = _faces[i];
            // The last place is that of the machine of war, whose face is shown even when there is none.
            face.SceneObject.SetActive(unit != null || i == Faces - 1);
            frame.SceneObject.SetActive(unit != null);
            if (unit == null)
            {
                (face.Sprite, face.Color) = (Theme.Icon("truck"), Theme.Color("muted/50"));
                health.SceneObject.SetActive(false);
                continue;
            }
            face.Sprite = PortraitArt.Get(UnitArt.Look(unit.UnitModel.Id), 128);
            var isDead = data.IsDefeated || i < Faces - 1 && unit.IsDead();
            face.Color = isDead ? new(0.3f, 0.32f, 0.42f) : unit.IsNpc ? new(0.75f, 0.78f, 0.86f) : Color.White;
            frame.Style(data.Way == Way.Attack || data.IsDefeated ? "frame.enemy" : "frame.own");
            health.SceneObject.SetActive(!isDead && unit.MaxHealth > 0);
            if (unit.MaxHealth <= 0) continue;
            health.Paint(unit.HasHealthBuff() ? "bar.fill.gold" : "bar.fill.enemy");
            health.Init(unit.MaxHealth);
            health.ImmediatelySetValue(unit.RemainingHealth);
            health.Text.Text = Numbers.Write(unit.RemainingHealth);
        }
        var (left, all) = (data.Units.Sum(unit => unit.RemainingHealth), data.Units.Sum(unit => unit.MaxHealth));
        _attackerPlace.SceneObject.SetActive(data.Attacker != null);
        if (data.Attacker != null)
        {
            if (_attacker == null) _attacker = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(AttackerSize, AttackerSize), _attackerPlace);
            _attacker.Show(data.Attacker.CreateAvatarData());
        }
        if (data.Attacker is { } attacker) _state.Say(KalnLocalization.GuildWars.AttackingPlayer_Tooltip, attacker.displayName).In("enemy+30");
        else if (data.IsDefeated) _state.Say(KalnLocalization.GuildWars.ZoneSlotWidget_DefeatedBy, data.DefeatedBy).In("muted");
        else if (left < all) _state.Say("UI/GuildWars_LineUp_Hurt", ("PERCENT", Math.Max(1, left * 100 / all))).In("gold");
        else _state.Say("UI/GuildWars_LineUp", ("NUMBER", Numbers.Write(data.SlotIndex + 1))).In("muted+20");
        _power.SceneObject.SetActive(!data.IsDefeated);
        _power.Say(false, Numbers.Write(data.Power));
        _points.Say(false, text => KalnLocalization.GuildWars.ZoneSlotWidget_Points(text, data.Points));
        _cap.SceneObject.SetActive(data.Cap != null && !data.IsDefeated);
        if (data.Cap is { } cap) _cap.Say(false, KalnLocalization.Ui.ColouredRarityNameTerm(cap));
        // After an attack some facts move to a second row, as the first has no room for all.
        var hasFought = (data.Attacks > 0 || data.Attempts > 0) && !data.IsDefeated;
        _fought.SceneObject.SetActive(hasFought);
        foreach (var fact in (ReadOnlySpan<Component>)[_attempts, _state])
        {
            fact.Transform.SetParent(hasFought ? _fought.Transform : _facts.Transform, false);
            fact.Transform.SiblingIndex = 0;
        }
        _attempts.SceneObject.SetActive(data.Attempts > 0);
        _attempts.Say(false, Numbers.Write(data.Attempts));
        _debuff.SceneObject.SetActive(data.Attacks > 0);
        _debuff.Say(false, Numbers.Write(data.Attacks));
        _act.SceneObject.SetActive(data.Way != Way.Look && !data.IsDefeated);
        _act.Style(data.IsGrey ? "button.off" : data.Way == Way.Attack ? "button.primary" : "button.info");
        // Only one member can attack at a time, whose face then replaces the text.
        var words = _act.GetInChildren<TextLabel>(inactive: true)[0];
        words.SceneObject.SetActive(data.Attacker == null);
        _busy.SceneObject.SetActive(data.Attacker != null);
        words.Say(data.Way == Way.Attack ? "UI/GuildWars_WarView_GoToAttack_Button" : "UI/GuildWars_LineUp_Edit");
    }

    private UnitModelWithHealth? UnitAt(int place) => place < _data.Units.Count ? _data.Units[place] : place == Faces - 1 ? _data.Machine : null;

    private void TellWho(int place)
    {
        var anchor = _faces[place].Face.SceneObject;
        if (UnitAt(place) is { } unit) TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(anchor, unit.UnitModel, null);
        else TooltipManager?.ShowTitleDescription(anchor, ArrowPosition.Down, _data.Way == Way.Edit ? KalnLocalization.Tooltips.EmptyMachineOfWar : KalnLocalization.Tooltips.NoMachineOfWar);
    }

    protected override void Build()
    {
        this.AsRow(16, "line").Padding = new(16, 16, 12, 12);
        _group = SceneObject.GetOrAddComponent<CanvasGroup>();
        _plate = Panel("plate.rare", this, Align.MiddleCenter, 0, 0, 84, 74).Flow();
        _number = Text("", "heading.center", _plate, Align.MiddleCenter, 0, 2, 80, 60, Align.MiddleCenter);
        _check = Sign("check", "muted+30", _plate, Align.MiddleCenter, 0, 2, 46);
        _attackerPlace = Slot("Attacker", _plate, Align.MiddleCenter, 0, 0, AttackerSize, AttackerSize);
        var words = Stack(this, 8).Grow();
        var faces = Row(words, 8);
        for (var i = 0; i < Faces; i++)
        {
            var face = Picture(null, faces, Align.MiddleCenter, 0, 0, FaceSize, FaceSize).Flow();
            _faces[i] = (face, Shape.New<Image>("Frame", "frame.enemy", face).Stretch(-3, -3, -3, -3), RectProgressBar.Create(face, Align.LowerCenter, 0, -6, FaceSize, HealthHeight, "bar.fill.enemy"));
            _faces[i].Frame.RaycastTarget = false;
            // The heart tells that the number is health, as the number at a face is power elsewhere.
            Sign("heart", "white", _faces[i].Health, Align.MiddleLeft, 4, 0, HealthHeight - 4).RaycastTarget = false;
            _faces[i].Health.Text.Stretch(HealthHeight - 4, 0, 0, 0);
            var place = i;
            face.Tell(() => TellWho(place));
        }
        _fought = Row(words, 8);
        var facts = _facts = Row(words, 8);
        facts.ChildAlignment = Align.MiddleRight;
        _state = Text("", "caption", facts).Grow();
        _attempts = Fact.Create("sword", "enemy+30", _fought).Explain(
            rows => rows.AddDescription(text => KalnLocalization.GuildWars.WarZone_LineupScore_Breakdown_Tooltip_Info(text, _data.Attempts)));
        _debuff = Fact.Create("down", "green", _fought).Explain(rows => GuildWarsAttemptDebuffWidget.Explain(rows, _data.Attacks, _data.Weaker));
        _cap = Fact.Create("balance", "violet+30", facts).NameAtRest("UI/GuildWars_Cap_Title", "UI/GuildWars_Cap_Text");
        _power = Fact.Create("power", "gold", facts).NameAtRest("UI/HeroDetailsScreen_Power_Tooltip_Title", "UI/HeroDetailsScreen_Power_Tooltip_Description");
        _points = Fact.Create("star", "gold", facts, it => _data.OnPointsTapped(it));
        _act = Act("UI/GuildWars_LineUp_Edit", "button.info", this, () => _data.OnTapped(_act.SceneObject)).TellWhyNot(() => _data.WhyNot());
        _act.SceneObject.Name = ButtonName;
        _busy = Sign("lock", "muted", _act, 44);
        _frame = Shape.New<Image>("Frame", "frame", this).Stretch();
        (_frame.RaycastTarget, _frame.SceneObject.Add<LayoutElement>().Ignore) = (false, true);
    }
}
