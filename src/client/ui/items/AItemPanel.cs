using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Base class for the panels of the popup in which items are equipped, improved and melted down.</summary>
internal abstract class AItemPanel : Behaviour
{
    protected ItemEquipmentPopup _popup = null!;
    protected MenuSystems _menus = null!;

    protected UserProgression Player => _menus.Player;

    public static T Create<T>(ItemEquipmentPopup popup, EngineObject parent, MenuSystems? menus) where T : AItemPanel
    {
        var columns = UpgradeSources.Columns(parent);
        var it = columns.SceneObject.Add<T>();
        (it._popup, it._menus) = (popup, menus!);
        it.Build(columns);
        return it;
    }

    protected abstract void Build(ColumnLayout columns);
}
