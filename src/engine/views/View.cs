namespace Engine.Views;

/// <summary>Improves the finished default view of a component class. Those of base classes run first.</summary>
public abstract class View<T> where T : Component
{
    public virtual string Variant => "";
    protected abstract void Build(T it, Frame f);
}
