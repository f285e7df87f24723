namespace KalnMeta;

// What starts as null! is in every valid document.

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
