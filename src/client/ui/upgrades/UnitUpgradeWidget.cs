using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;

namespace KalnClient;

/// <summary>One of the slots for upgrades that a hero has in each rank.</summary>
public sealed class UnitUpgradeWidget : Behaviour
{
    /// <summary>The first part of the object's name, before the upgrade's id, by which tutorials find the slot.</summary>
    internal const string GAMEOBJECT_NAME_FOR_TUTORIAL = "ButtonUpgrade_";

    private ThingTile _tile = null!;
    private Image _checkmark = null!, _craftable = null!;
    private TextLabel _gives = null!;
    private ImprovementWidget _improvement = null!;
    private IImprovementCalculator? _improvementCalculator;
    private Action<UnitUpgrade>? _upgradeTappedCallback;
    private UnitUpgrade _upgrade;

    public static UnitUpgradeWidget Create(EngineObject parent, float size = 104)
    {
        var it = Shape.New<RectTransform>("Upgrade", "", parent).Size(size, size).SceneObject.Add<UnitUpgradeWidget>();
        it._tile = ThingTile.On(it, size);
        it._checkmark = Tick(it, Align.LowerRight, 10, -10, size * 0.42f);
        it._craftable = Pieces.Sign("wrench", "text", it, Align.UpperLeft, -4, 4, size * 0.34f);
        it._gives = Pieces.Text("", "number.center", it, Align.LowerCenter, 0, -2, size + 10, 34, Align.MiddleCenter).Rim();
        (it._gives.MinSize, it._gives.MaxSize) = (18, 30);
        it._improvement = ImprovementWidget.SetUp(it, null, showNumber: false, x: 12, y: 12);
        it._improvement.Hide();
        it.Tap(it.HandleOnTapped);
        return it;
    }

    /// <param name="upgradeTappedCallback">Called when the slot is tapped, also if its upgrade is applied already.</param>
    /// <param name="tellAtRest">Explains the upgrade when the pointer rests on the slot.</param>
    public UnitUpgradeWidget Init(IImprovementCalculator improvementCalculator, Action<UnitUpgrade> upgradeTappedCallback, Action<UnitUpgrade> tellAtRest)
    {
        (_improvementCalculator, _upgradeTappedCallback) = (improvementCalculator, upgradeTappedCallback);
        return this.TellAtRest(() => tellAtRest(_upgrade));
    }

    public void Show(string unitId, UnitUpgrade upgrade, IUpgradeModel upgradeModel)
    {
        _upgrade = upgrade;
        SceneObject.Name = GAMEOBJECT_NAME_FOR_TUTORIAL + upgrade.UpgradeId;
        SceneObject.SetActive(true);
        _tile.Show(upgradeModel, upgrade.Applied);
        _checkmark.SceneObject.SetActive(upgrade.Applied);
        _craftable.SceneObject.SetActive(upgradeModel.IsCraftable());
        _improvement.OnUpdateGreenDot = upgrade.Applied ? null : () => _improvementCalculator?.GetForUnitUpgrade(unitId, upgrade.Index) ?? ImprovementState.None;
        SetShowGreenDot(true);
        _improvement.Hide();
        _improvement.UpdateState();
    }

    /// <summary>Explains the gain from the upgrade, or the level that it needs.</summary>
    public void Tell(IUnitModel unit)
    {
        var level = unit.GetUpgradeLevelRequirement(_upgrade.Index);
        if (_upgrade.Applied) _gives.Say("");
        else if (level <= unit.GetXp().CurrentLevel) _gives.Say($"+{Numbers.Write(unit.GetUpgradeStat(_upgrade.Index))}").In("text");
        else _gives.Say(KalnLocalization.Abilities.Level, level).In("muted+30");
        _tile.Lift(!_upgrade.Applied);
    }

    /// <summary>Shows the slot with the upgrade that has just been applied.</summary>
    public void ShowAsApplied(string unitId, UnitUpgrade newUpgrade, IUpgradeModel upgradeModel)
    {
        Show(unitId, newUpgrade, upgradeModel);
        _gives.Say("");
        _tile.Lift(false);
        this.Pop(0, 1.5f);
        _checkmark.Pop(0.3f, 2);
    }

    /// <summary>Shows or hides the green dot, until the slot is filled anew.</summary>
    public void SetShowGreenDot(bool value) => _improvement.SceneObject.SetActive(value);
    public void Hide() => SceneObject.SetActive(false);
    public void HandleOnTapped() => _upgradeTappedCallback?.Invoke(_upgrade);
}
