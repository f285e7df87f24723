namespace KalnMeta;

// Members that start as null! are set by every valid document.

public class FilterConfigDto
{
    public List<string>? tags;
    public List<FilterIntPropertyDto>? ints;
    public bool invert;
}

public class FilterIntPropertyDto
{
    public string propertyName = null!;
    public int? min;
    public int? max;
}
