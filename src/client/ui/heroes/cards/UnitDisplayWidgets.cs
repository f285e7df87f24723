#nullable disable annotations // the pool sets what a widget needs
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>How many stars somebody has, in the colour of their kind.</summary>
public sealed class UnitStarsAndLaurels : Behaviour
{
    private readonly List<Image> _stars = [];

    public static UnitStarsAndLaurels Create(EngineObject parent, float size = 44)
    {
        var row = Row(parent, 4);
        row.ChildAlignment = Align.MiddleCenter;
        var it = row.SceneObject.Add<UnitStarsAndLaurels>();
        for (var i = 0; i < StarLook.Most; i++) it._stars.Add(Sign("star", "gold", row, size));
        return it;
    }

    public void Show(int currentStarLevel)
    {
        var (count, color) = StarLook.Of(currentStarLevel);
        for (var i = 0; i < _stars.Count; i++)
        {
            _stars[i].SceneObject.SetActive(i < count);
            _stars[i].Color = color;
        }
    }
}

/// <summary>The sign of a faction; a tap tells about it.</summary>
public sealed partial class FactionWidget : PoolableWidget
{
    private Image FactionIcon;
    private Button Button;
    private string _factionId;

    /// <param name="disableButtonAnimation">It cannot be tapped either.</param>
    public void Show(string factionId, bool disableButtonAnimation = false)
    {
        _factionId = factionId;
        FactionIcon.Sprite = KalnVisuals.FactionSprite(factionId);
        Button.Interactable = !disableButtonAnimation;
    }

    public void HandleOnTapped()
    {
        if (string.IsNullOrEmpty(_factionId)) FlyoutManager?.ShowGenericMessage(KalnLocalization.SyncPvp.SyncPvP_SelectFaction_NoFactionSelected, SceneObject);
        else Describe();
    }

    private void Describe()
    {
        if (!string.IsNullOrEmpty(_factionId))
            TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
            {
                KalnLocalization.Units.FactionName(title, _factionId);
                KalnLocalization.Units.FactionDescription(description, _factionId);
            });
    }

    protected override void Build()
    {
        FactionIcon = Shape.New<Image>("Faction", "icon", this).Stretch();
        Button = this.Tap(HandleOnTapped).TellAtRest(Describe).Get<Button>();
    }
}

/// <summary>A trait, or an ability that cannot be raised by itself, with its sign and name; a tap explains it.</summary>
public sealed partial class TraitWidget : PoolableWidget
{
    private Image Image, Frame;
    private TextLabel Text;
    private UnitTrait _trait;
    private KalnMeta.UnitAbility? _ability;
    private IUnitModel _unit;

    public void Show(IUnitModel unit, UnitTrait trait, bool showFrame)
    {
        (_unit, _trait, _ability) = (unit, trait, null);
        Frame.Enabled = showFrame;
        Image.Sprite = KalnVisuals.UnitTraitSprite(trait);
        Text.Say(KalnLocalization.Traits.TraitNameTerm(trait));
    }

    public void Show(IUnitModel unit, KalnMeta.UnitAbility ability)
    {
        (_unit, _ability, Frame.Enabled) = (unit, ability, true);
        Image.Sprite = IconArt.Get(ability.IsActive ? "active" : "passive", KalnLocalization.Abilities.CorrectAbilityId(ability.Id!));
        Text.Say(KalnLocalization.Abilities.GetNameTerm(ability.Id!));
    }

    public void HandleOnTap() => TooltipManager?.ShowTitleDescription(SceneObject, ArrowPosition.Down, (title, description) =>
    {
        if (_ability is { Id: { } id } ability)
        {
            KalnLocalization.Abilities.Name(title, id, _unit.IsReleasable(), ability.IsActive);
            KalnLocalization.Abilities.CurrentLevelDescription(description, id, _unit.GetConfigOf(ability, Player.UnitProgression), _unit.Id, _unit.IsReleasable(), ability.IsActive);
            return;
        }
        KalnLocalization.Traits.Name(title, _trait, styled: false);
        KalnLocalization.Traits.TraitDescription(description, _trait, _unit.GetTraitAbilityConfig(_trait));
    });

    protected override void Build()
    {
        var row = this.AsRow(8, "pill");
        Frame = row.Get<Image>();
        Image = Sign("star", "white", row, 40);
        Text = Pieces.Text("", "body", row);
        this.Tell(HandleOnTap);
    }
}

/// <summary>All traits of a unit that players should know.</summary>
public sealed partial class UnitTraitsWidget : PoolableWidget
{
    private WidgetList<TraitWidget> _traits;

    /// <param name="withAbilities">Those that stand nowhere else on a hero's page.</param>
    public void Show(IUnitModel unit, bool withAbilities = false)
    {
        Unload();
        var traits = unit.GetProperties().Traits ?? [];
        foreach (var trait in traits)
            if (StaticBattleRules.Trait.IsPlayerFacing(trait, traits)) _traits.Add().Show(unit, trait, showFrame: true);
        if (unit.IsMachineOfWar()) _traits.Add().Show(unit, UnitTrait.MachineOfWar, showFrame: true);
        else if (withAbilities)
            foreach (var ability in unit.GetFurtherAbilities()) _traits.Add().Show(unit, ability);
    }

    public void Unload() => WidgetPool.ReturnAllTrackedInstances(this);

    protected override void Build() => _traits = new(this, Grid(this.AsStack(0), 300, 10));
}

/// <summary>Names the statistic that an upgrade raises.</summary>
public sealed class UpgradeStat : Behaviour
{
    public Localize Localize;

    /// <summary>Other statistics leave the name as it is.</summary>
    public void Show(ItemStat stat)
    {
        var name = stat.GetStringValue() switch
        {
            "hp" => "Health", "dmg" => "Damage", "armor" or "fixedArmor" => "FixedArmor", "movement" => "Movement", "range" => "Range",
            "blockDmg" or "blockDmgBonus" or "blockChance" or "blockChanceBonus" => "Block",
            "critDmg" or "critDmgBonus" or "critChance" or "critChanceBonus" => "CriticalDamage",
            _ => null,
        };
        if (name != null) Localize.Show($"UI/UpgradePopup_StatChange_{name}");
    }
}
