namespace KalnCore;

public interface IQMSet<T> : ICollection<T>
{
    void IntersectWith(IEnumerable<T> other);
}

/// <summary>A set for where order does not matter.</summary>
public class QMHashSet<T> : HashSet<T>, IQMSet<T>
{
    public QMHashSet() { }

    public QMHashSet(IEnumerable<T> values) : base(values) { }

    public void AddRange(IEnumerable<T> other) => UnionWith(other);
}
